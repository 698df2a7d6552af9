import check from "icon:check";
import { html } from "lit-html";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import type { DeviceInfo } from "../../../corvex-lib/corvex-vrex/actions/core";
import { requestTo } from "../../../extensions/discoveredRouters/requestTo";
import { getDeviceInfoModel } from "../../../extensions/models/coreModel";
import { getPictureByModelNumber } from "../../../extensions/productConfig/pictures";
import { icon } from "../../../partials/icon";
import { appExit } from "../../../plugins/app-exit";
import { device } from "../../../runtime/device";
import { globalEvent } from "../../../runtime/globalEvent";
import { navigate } from "../../../runtime/navigate";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { settings } from "../../../runtime/settings";
import { sleep } from "../../../runtime/sleep";
import { session } from "../../../runtime/store";
import { markup, t, text } from "../../../runtime/text/translate";
import type { Step } from "../../../shared/stepLayout";
import { StepPage } from "../../../shared/stepPage";
import { isConfigured, leadOn, type SetUpRouter } from "./ending";
import { type Outcome, Wizard } from "./wizard";

const stages = [
  text("Install Router"),
  text("Connect Internet"),
  text("Configure Settings"),
  text("Use Wi-Fi"),
];

/** The hardware version with which a model's wizard starts at another page */
const olderModels: Readonly<Record<string, string>> = { rv2700: "1", rv3500: "1", kq1200: "2" };

function wizardAddress(host: string, { modelNumber, hardwareVersion }: DeviceInfo): string {
  const isOlder = olderModels[modelNumber.toLowerCase()] === hardwareVersion;
  return `http://${host}:52000${isOlder ? "/ui/local/dynamic/unsecured.html" : "/ui/dynamic/setup/welcome.html"}`;
}

/** Milliseconds before a router that could not answer is asked again */
const busyTime = 3000;

type Router = SetUpRouter & { modelNumber: string; address: string };
type Event = "continue" | "retry" | "leave";

/** The password that a wizard has set in this run of the app, by serial number */
const adminPasswords = new Map<string, string>();

/** Welcomes the user, opens the router's wizard, and leads on when that has ended. */
export class UnconfiguredRouter extends StepPage<Event, OptionsOf<"vantrel_setup">> {
  override bypassResumeLogic = true;
  /** Opening the screen again would clear what the next sign-in needs. */
  override eraseFromHistory = true;
  #router: Router | "unread" | "silent" = "unread";
  /** A wizard has given this router its Wi-Fi, and the phone is not there. */
  #lost: [Router, Outcome] | undefined;
  #completed = 0;
  #isRunning = false;

  readonly answers = {
    continue: () => this.#runWizard(),
    retry: () => (this.#lost ? this.#end(...this.#lost) : this.#readRouter({ searchesFirst: true })),
    leave: () => this.#leave(),
  };

  step(): Step<Event> {
    const router = this.#router;
    if (router === "silent" || this.#lost) {
      return {
        leave: undefined,
        title: t("We can't detect your router."),
        lines: [
          t("Connect to its Wi-Fi name."),
          // With the same name, its Wi-Fi would keep the phone.
          this.#lost && t("Unplug your old network first."),
          this.#lost && t("If it's also your modem, leave it plugged in and turn off its Wi-Fi."),
        ],
        main: ["retry", t("Try again")],
        others: [["leave", t("Cancel Setup")]],
      };
    }
    const modelNumber = router === "unread" ? "" : router.modelNumber;
    const stage = (name: string, index: number) => html`
      <li class=${index < this.#completed ? "completed" : ""} aria-current=${index === this.#completed ? "step" : "false"}>
        <span class="mark">${index < this.#completed ? icon(check) : index + 1}</span>${t(name)}
      </li>
    `;
    return {
      leave: undefined,
      title: markup("Welcome to <span></span> Setup"),
      picture: getPictureByModelNumber(modelNumber),
      body: html`<ol class="stages hyphenated">${stages.map(stage)}</ol>`,
      main: ["continue", t("Continue")],
    };
  }

  override updateNow(): void {
    super.updateNow();
    // The translated title keeps an empty element for the model.
    const model = this.$("h1 span");
    if (model) model.textContent = typeof this.#router === "object" ? this.#router.modelNumber : "";
  }

  override beforeRender(): void {
    this.#router = "unread";
    this.#lost = undefined;
    this.#completed = 0;
  }

  override afterOpen(): void {
    session.clear();
    globalEvent.emit("finishStartup");
    this.sandbox.nativeCommunicationsManager.sendToNative("hideSetupSpinner");
    void this.#readRouter();
  }

  override setBackButton(): void {
    const exitApp = () => device.os === "android" && void appExit.exitApp();
    this.addBackButtonCommand("exitApp", exitApp, () => this.isOpen);
    this.whenClosed(() => this.removeBackButtonCommand("exitApp"));
  }

  /** Without this hook a long visit to the phone's settings would draw the screen afresh under the wizard. */
  override onResume(): void {}

  async #readRouter({ searchesFirst = false } = {}): Promise<void> {
    const { discoveredRouters, uiInterface } = this.sandbox;
    const read = async () => {
      if (searchesFirst || !discoveredRouters.getLocal()) await discoveredRouters.clearAndSearch();
      return this.#turnToRouter();
    };
    this.#router = await uiInterface.during("", read).catch(() => "silent" as const);
    this.#completed = 1;
    this.update();
  }

  async #turnToRouter(): Promise<Router> {
    const { connectivity, discoveredRouters } = this.sandbox;
    const found = discoveredRouters.getUnconfigured();
    if (!found) throw new Error("no router waits to be set up");
    const info = (await getDeviceInfoModel.fetch({ isQuiet: true, vrex: requestTo(found) }))
      .output as DeviceInfo;
    const { serialNumber, modelNumber } = info;
    const adminPassword = adminPasswords.get(serialNumber) ?? settings.factoryAdminPassword;

    connectivity.clearCredentials();
    connectivity.clearCache();
    await connectivity.setCredentials({ serialNumber, adminPassword });
    await connectivity.loadVrexCache(serialNumber);
    connectivity.setVrexCache({ output: info });
    globalEvent.emit("setNodesSetupSerialNumber", serialNumber);
    await connectivity.checkIfBehindRouter();
    await connectivity.setToLocal();
    // Without the radios the user joins the new Wi-Fi by hand.
    vrex.send("/wirelessap/GetRadioInfo", {}, { noCaching: true }, { maxRetries: 3 }).then(
      ({ output }) => globalEvent.emit("radioInfo", output),
      () => {},
    );
    return { serialNumber, adminPassword, modelNumber, address: wizardAddress(found.service.ip, info) };
  }

  async #runWizard(): Promise<void> {
    const router = this.#router;
    if (typeof router !== "object" || this.#isRunning) return;
    this.#isRunning = true;
    try {
      globalEvent.emit("setupStarted");
      const outcome = await new Wizard(this.sandbox, router.address).run();
      if (outcome) await this.#end(router, outcome);
    } finally {
      this.#isRunning = false;
    }
  }

  async #end(router: Router, outcome: Outcome): Promise<void> {
    const { serialNumber } = router;
    router.adminPassword = outcome.adminPassword ?? router.adminPassword;
    adminPasswords.set(serialNumber, router.adminPassword);
    globalEvent.emit("setupFinished");
    if (outcome.checkRouterSettings) globalEvent.emit("setupCompleted");
    this.#completed = stages.length;
    this.update();

    const isDone = await this.sandbox.uiInterface.during("", async () => {
      const ask = () => isConfigured(this.sandbox, serialNumber);
      // The router may still be busy with its new settings.
      const answer = await ask()
        .catch(() => sleep(busyTime).then(ask))
        .catch(() => undefined);
      if (answer !== undefined) await sleep(1000);
      return answer;
    });
    this.#lost = isDone === undefined && session.get("setupSsid") !== null ? [router, outcome] : undefined;
    if (this.#lost) this.update();
    else if (isDone === undefined) this.#leave();
    else if (isDone) {
      this.options.machine?.service.send("EXITSETUP");
      await leadOn(this.sandbox, { serialNumber, adminPassword: router.adminPassword }, outcome);
    } else {
      this.#completed = 1;
      this.update();
    }
  }

  #leave(): void {
    navigate("vantrel_login");
    this.options.machine?.service.send("ERROR");
  }
}
