import { html, nothing } from "lit-html";
import homePicture from "../../../assets/appleHome/home.svg";
import linkedPicture from "../../../assets/appleHome/linked.svg";
import { radioCollection } from "../../../extensions/models/wireless/radioCollection";
import { mintReport } from "../../../extensions/reports/mintReport";
import { appleHome } from "../../../plugins/apple-home";
import { globalEvent } from "../../../runtime/globalEvent";
import { settings } from "../../../runtime/settings";
import { t } from "../../../runtime/text/translate";
import { gotoAppSettings } from "../../../shared/sharedFunctions/appSettings";
import { linkToExternalWebsite } from "../../../shared/sharedFunctions/webPages";
import type { Step } from "../../../shared/stepLayout";
import { makeLinksTappable, StepPage } from "../../../shared/stepPage";
import { linkToHomekit, unlinkHome } from "./linking";
import { type Message, messages, reportMessage, type Shortcut, shownText } from "./messages";
import { checkReadiness, type Outcome } from "./readiness";

type Event = Shortcut | "link" | "unlink" | "openHomeApp" | "openAppleKB" | "goToNetworkAdmin";

/** Lets the connection settle after the screen has opened, the app has resumed or the network has changed. */
const checkDelay = 5000;
/** The check runs after this time even if a resume or a network change never announces its end. */
const longestDelay = 30_000;
/** Stays after the check that follows a failed link. It was reported before. */
const tryAgain: Message = { text: messages.appleHome.text, allowsRetry: true };

/** Says what stands in the way of a link with Apple Home, links and unlinks. */
export class EnableHomekit extends StepPage<Event> {
  override viewName = "enableHomekit";
  /** A link or an unlink is under way. No check runs and no second one starts meanwhile. */
  homekitPairingInProgress = false;
  #outcome: Outcome = {};
  #checkTimer: ReturnType<typeof setTimeout> | undefined;
  /** Counts the checks; only the answer of the latest is shown. */
  #checks = 0;
  /** Set while the spinner is up */
  #releaseSpinner: (() => void) | undefined;

  readonly answers: Record<Event, () => unknown> = {
    link: () => this.#run(linkToHomekit),
    unlink: () => this.#run(unlinkHome),
    openHomeApp: () => {
      mintReport.logEvent("HomeKit - Info", { message: "User is opening Apple Home App" });
      appleHome.openHomeApp().catch(() => {});
    },
    openAppleKB: () => {
      mintReport.logEvent("HomeKit - Info", { message: "User is opening Apple Knowledge Base" });
      linkToExternalWebsite(settings.appleHomeArticle);
    },
    goToNetworkSettings: () => this.navigate("vantrel_node_internet_settings"),
    goToSecuritySettings: () =>
      this.navigate("vantrel_wireless/advancedSettings", {
        model: radioCollection.get(this.#outcome.weakRadioID ?? ""),
      }),
    goToVantrelSettings: gotoAppSettings,
    goToNetworkAdmin: () => this.navigate("vantrel_router_admin"),
  };

  override afterOpen(): void {
    const home = this.sandbox.selectedHome;
    this.sandbox.selectedHome = undefined;
    this.#outcome = {};
    this.update();
    this.#holdSpinner();
    if (home === undefined) this.#scheduleCheck(checkDelay);
    else {
      mintReport.logEvent("HomeKit - Setup", { selectedHome: true, message: "Start IFP" });
      void this.#run(() => linkToHomekit(home));
    }
  }

  override listen(): void {
    this.listenTo(globalEvent, "clearHomekitErrors", () => {
      this.#holdSpinner();
      this.#scheduleCheck(longestDelay);
    });
    this.listenTo(globalEvent, "networkChangeStarted", () => this.#scheduleCheck(longestDelay));
    this.listenTo(globalEvent, "onResume", () => this.#scheduleCheck(checkDelay));
    this.listenTo(globalEvent, "networkChangeFinished", () => this.#scheduleCheck(checkDelay));
  }

  override afterClose(): void {
    this.#cancelCheck();
    this.#releaseSpinner?.();
  }

  #holdSpinner(): void {
    if (this.#releaseSpinner) return;
    const released = new Promise<void>((resolve) => {
      this.#releaseSpinner = () => {
        this.#releaseSpinner = undefined;
        resolve();
      };
    });
    void this.sandbox.uiInterface.during(t("Please wait..."), () => released);
  }

  #cancelCheck(): void {
    clearTimeout(this.#checkTimer);
    this.#checks++;
  }

  #scheduleCheck(delay: number, told?: Message): void {
    this.#cancelCheck();
    const check = this.#checks;
    this.#checkTimer = setTimeout(async () => {
      if (this.homekitPairingInProgress) {
        console.log("Homekit: the check is ignored during a pairing");
        return;
      }
      const outcome = await checkReadiness(this.sandbox);
      if (check !== this.#checks) return;
      const isReady = !outcome.isLinked && !outcome.message;
      this.#show(isReady ? { ...outcome, message: told } : outcome);
    }, delay);
  }

  async #run(work: () => Promise<Outcome | "chooseHome">): Promise<void> {
    if (this.homekitPairingInProgress) return;
    this.homekitPairingInProgress = true;
    this.#cancelCheck();
    this.#holdSpinner();
    this.update();
    const outcome = await work();
    this.homekitPairingInProgress = false;
    if (outcome !== "chooseHome")
      this.#show({ incompatibleNodes: this.#outcome.incompatibleNodes ?? [], ...outcome });
    if (!this.isOpen) return;
    if (outcome === "chooseHome") this.navigate("vantrel_homekit/chooseHome");
    else if (outcome.message === messages.appleHome) this.#scheduleCheck(checkDelay, tryAgain);
  }

  #show(outcome: Outcome): void {
    this.#outcome = outcome;
    if (outcome.message) reportMessage(outcome.message, outcome.error);
    this.#releaseSpinner?.();
    this.updateNow();
    makeLinksTappable(this.el);
  }

  get startButtonDisabled(): boolean {
    const { message } = this.#outcome;
    return this.homekitPairingInProgress || (message !== undefined && !message.allowsRetry);
  }

  step(): Step<Event> {
    const { isLinked = false, incompatibleNodes = [] } = this.#outcome;
    const ssid = radioCollection.at(0)?.get("settings.ssid") ?? "";
    return {
      title: isLinked ? t("{ssid} is currently linked", { ssid }) : t("Make your smart home more secure"),
      lines: [
        t(
          "The Apple Home app works with your mesh router to automatically firewall your smart home devices so they won't be able to compromise any of the other devices on your network.",
        ),
        isLinked
          ? t("Want to configure your settings or add another smart home device?")
          : t(
              "Let's connect your mesh router with the Apple Home app. You will need to allow permission to use Apple Home data so Vantrel can connect with your HomeKit-enabled accessories.",
            ),
      ],
      picture: isLinked ? linkedPicture : homePicture,
      body: incompatibleNodes.length > 0 && nodeBlock(incompatibleNodes),
      note: [this.#message(), isLinked ? nothing : this.#connectButton()],
      main: isLinked && ["openHomeApp", t("Open the Apple Home app")],
      others: [isLinked && ["unlink", t("Unlink your mesh router")], ["openAppleKB", t("Learn More")]],
    };
  }

  #message() {
    const { message } = this.#outcome;
    if (!message) return nothing;
    const [event, label] = message.shortcut ?? [];
    return html`
      <p class="errorMsg" role="alert">${shownText(message)}</p>
      ${label ? html`<button class="button" data-event=${event}>${t(label)}</button>` : nothing}
    `;
  }

  #connectButton() {
    return html`
      <button class="button primary" data-event="link" ?disabled=${this.startButtonDisabled}>
        ${t("Connect to Apple Home")}
      </button>
    `;
  }
}

const nodeBlock = (names: readonly string[]) => html`
  <div class="card padded incompatibleNodes">
    <p>${t("These nodes do not support firewalling of HomeKit accessories:")}</p>
    <ul>${names.map((name) => html`<li><bdi>${name}</bdi></li>`)}</ul>
    <p>${t("HomeKit accessories connected to these nodes will not be prevented from communicating with each other.")}</p>
  </div>
`;
