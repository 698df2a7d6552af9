import add from "icon:add";
import info from "icon:info";
import remove from "icon:remove";
import { html, nothing } from "lit-html";
import { setPPPoESettings } from "../../../../corvex-lib/corvex-util/wan";
import { vrex } from "../../../../corvex-lib/corvex-vrex";
import type { WanSettings } from "../../../../corvex-lib/corvex-vrex/actions/router";
import type { WanSettingsModel } from "../../../../extensions/models/WANSettingsModel";
import type { SaveResult } from "../../../../extensions/saving/runSave";
import { icon } from "../../../../partials/icon";
import type { EventTable } from "../../../../runtime/mvc/gestures";
import { navigate } from "../../../../runtime/navigate";
import { sleep } from "../../../../runtime/sleep";
import { t } from "../../../../runtime/text/translate";
import type { InternetCheckEvent } from "../../../../shared/machines/internetCheckMachine/context";
import type { Step } from "../../../../shared/stepLayout";
import { type Attempt, IspForm, type WanPath } from "./ispForm";
import { nextButton } from "./linePage";

const [username, password] = ["pppoeSettings.username", "pppoeSettings.password"] as const;
const vlanID = "wanTaggingSettings.vlanTaggingSettings.vlanID";

/** Milliseconds from the save until the line is checked: it drops only after the answer. */
const settlingTime = 10_000;

const unexpectedError = () => t("Sorry. We have encountered an unexpected error.");
const supportsVlan = () => vrex.isServiceSupported("/router/Router8");

/** The PPPoE account, with an optional VLAN id. */
export class PppoeDetected extends IspForm {
  override events: EventTable = {
    "tap .vlanToggle": () => this.#toggleVlan(),
    "tap .vlanHelp": () => {
      this.context.hasTriedSettings = false;
      navigate("vantrel_nodes_setup/vlanModal", { backButtonPath: "vantrel_nodes_setup/pppoeDetected" });
    },
  };

  get #isVlanOpen(): boolean {
    return this.context.pppoeHasVLAN === true && supportsVlan();
  }

  protected get paths(): WanPath[] {
    return this.#isVlanOpen ? [username, password, vlanID] : [username, password];
  }

  protected prepare(model: WanSettingsModel): void {
    // The standard's range holds until the node has named its own.
    model.set("wanTaggingSettings", { isEnabled: false, vlanLowerLimit: 1, vlanUpperLimit: 4094 });
    model.set("wanType", "PPPoE");
  }

  override afterOpen(): void {
    super.afterOpen();
    this.sandbox.customInternetSettings = "pppoe";
    this.send(this.#isVlanOpen ? "VLAN" : "NOVLAN");
    if (vrex.isServiceSupported("/router/Router10")) this.#readVlanLimits().catch(() => {});
  }

  async #readVlanLimits(): Promise<void> {
    const { typed } = this;
    const { output } = await vrex.send("/router/GetWANSettings", {}, { noCaching: true });
    const { vlanLowerLimit, vlanUpperLimit } = output.wanTaggingSettings ?? {};
    if (!vlanLowerLimit || !vlanUpperLimit) return;
    typed.set("wanTaggingSettings.vlanLowerLimit", vlanLowerLimit);
    typed.set("wanTaggingSettings.vlanUpperLimit", vlanUpperLimit);
    typed.updateValidation();
  }

  #toggleVlan(): void {
    if (this.attempt) return;
    if (this.#isVlanOpen) {
      this.typed.setAt(vlanID, "");
      this.formBuilder.clean(vlanID);
    }
    this.send(this.#isVlanOpen ? "NOVLAN" : "VLAN");
    this.update();
  }

  protected noInternetError(): string {
    return supportsVlan()
      ? t(
          "We couldn't connect to the internet. Check that your account name, password, and VLAN ID are all correct.",
        )
      : t("Username and/or password is incorrect.");
  }

  protected async apply(attempt: Attempt): Promise<void> {
    const valueAt = (path: WanPath) => String(this.typed.getAt(path) ?? "");
    const [name, secret, vlan] = [
      valueAt(username),
      valueAt(password),
      this.#isVlanOpen ? valueAt(vlanID) : "",
    ];
    const texts = { title: t("Applying Changes"), subtext: t("This could take up to two minutes") };
    const holds = ({ pppoeSettings, wanTaggingSettings }: WanSettings) =>
      pppoeSettings?.username === name &&
      pppoeSettings.password === secret &&
      (wanTaggingSettings?.vlanTaggingSettings?.vlanID ?? 0) === Number(vlan);
    try {
      await this.sandbox.uiInterface.during(texts, async () => {
        if (vlan !== "" && !(await this.findPort(attempt))) return;
        const result = await this.write(() => setPPPoESettings(name, secret, vlan), holds);
        if (result.outcome === "saved") {
          // With the VLAN field open the machine waits, and for longer.
          if (!this.#isVlanOpen) await sleep(settlingTime);
          this.report(attempt, "NEXT");
        } else if (!attempt.isDropped) this.showError(this.#saveError(result));
      });
    } catch {
      if (!attempt.isDropped) this.showError(unexpectedError());
    }
  }

  #saveError({ outcome, failure, message }: SaveResult): string {
    if (outcome === "unknown" && message) return message;
    return failure?.kind === "refused" && failure.status !== 500 ? this.noInternetError() : unexpectedError();
  }

  #vlanControls() {
    const isOpen = this.#isVlanOpen;
    return html`
      <div class="ispControls">
        <button class="button plain vlanToggle" aria-expanded=${isOpen ? "true" : "false"}>
          ${icon(isOpen ? remove : add)} ${isOpen ? t("Close VLAN ID") : t("Add VLAN ID")}
        </button>
        ${isOpen ? html`<button class="button plain vlanHelp" aria-label=${t("Virtual LAN (VLAN)")}>${icon(info)}</button>` : nothing}
      </div>
    `;
  }

  step(): Step<InternetCheckEvent> {
    const fields = this.formBuilder.build(this.paths, {
      [password]: { kind: "password" },
      [vlanID]: { kind: "number" },
    });
    return {
      leave: "back",
      title: t("Enter ISP Settings"),
      lines: [
        t(
          "These settings are provided by your Internet Service Provider (ISP). If you aren't sure about yours, we recommend contacting your ISP.",
        ),
      ],
      body: [
        this.errorArea(),
        html`<div class="card">${fields}</div>`,
        supportsVlan() ? this.#vlanControls() : nothing,
        nextButton(),
        html`<button class="button plain" data-event="BACK">${t("I don't have PPPoE credentials")}</button>`,
      ],
    };
  }
}
