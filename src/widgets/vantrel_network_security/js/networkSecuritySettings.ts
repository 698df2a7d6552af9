import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { parentalControlSettings } from "../../../extensions/models/parentalControls/settings";
import type { SaveResult } from "../../../extensions/saving/runSave";
import { SettingsPage } from "../../../extensions/views/settingsPage";
import { row } from "../../../partials/row";
import { t } from "../../../runtime/text/translate";
import { readSettings } from "../../../shared/parentalControls/read";
import { saveSwitches } from "../../../shared/parentalControls/save";
import { learnMore, openHelp, serverTrouble, spinner } from "./parts";

/** One switch for threat detection and the blocking of malicious websites. */
export class NetworkSecuritySettings extends SettingsPage<typeof parentalControlSettings> {
  override viewName = "networkSecuritySettings";
  override model = this.draftOf(parentalControlSettings);
  override isEditable = false;
  override confirmsSave = false;
  override readsOnEveryOpen = false;
  override events = { "change .switch": () => this.saveValue("isThreatDetectionEnabled", !this.#isOn) };
  override goToHelp = openHelp;
  #hasSaveFailed = false;

  get #isOn(): boolean {
    return this.model.get("isThreatDetectionEnabled") === true;
  }

  override content() {
    const control = html`<input type="checkbox" role="switch" class="switch" .checked=${live(this.#isOn)} />`;
    const offNote = t(
      "Turn Network Security ON to keep your Wi-Fi and devices safe from malicious sites and uninvited users.",
    );
    return html`
      <h1 class="pageTitle">${t("Settings")}</h1>
      ${this.#hasSaveFailed ? errorBlock() : nothing}
      <div class="card">${row({ title: t("Network Security"), control })}</div>
      ${this.#isOn ? nothing : html`<p class="lead">${offNote}</p>`}
      ${learnMore()}
    `;
  }

  protected override read(): Promise<void> {
    return readSettings({ isQuiet: false });
  }

  protected override async send(): Promise<SaveResult> {
    const switches = { isThreatDetectionEnabled: this.#isOn, isMaliciousWebsiteDetectionEnabled: this.#isOn };
    const result = await this.sandbox.uiInterface.during(spinner(t("Saving")), () => saveSwitches(switches));
    this.#hasSaveFailed = result.outcome === "refused";
    // After a refusal the error block stands in place of the banner.
    return { ...result, isCutOff: false, message: this.#hasSaveFailed ? "" : result.message };
  }
}

const errorBlock = () => html`
  <div class="securityNotice" role="alert">
    <h2>${t("Network Security cannot be turned ON/OFF at the moment")}</h2>
    <p>${serverTrouble()}</p>
  </div>
`;
