/*
 * Offers a switch for automatic error reports and two buttons, one to a preview of a report and
 * one to sending it. A change of the switch is saved at once as a single value. #hasConsent
 * decides whether the consent is read at all and whether the switch can be used, while the buttons
 * work regardless of it.
 */
import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { dropRefusedConsent } from "../../../../extensions/models/refusedConsent";
import { userConsentModel } from "../../../../extensions/models/routerAdminModel";
import type { SaveResult } from "../../../../extensions/saving/runSave";
import { generateUUID } from "../../../../extensions/utils/shared";
import { SettingsPage } from "../../../../extensions/views/settingsPage";
import { row } from "../../../../partials/row";
import { navigate } from "../../../../runtime/navigate";
import { t } from "../../../../runtime/text/translate";

/** The consent to automatic error reports, and the way to a report by hand. */
export class Diagnostics extends SettingsPage<typeof userConsentModel> {
  override viewName = "diagnostics";
  override headerText = "Diagnostics";
  override isEditable = false;
  override model = this.draftOf(userConsentModel);
  /**
   * Comparing with true makes an unset consent count as off, so the first change turns it on. A
   * new request ID is made for every tap on the send button.
   */
  override events = {
    "change .switch": () => this.saveValue("userConsent", this.model.get("userConsent") !== true),
    "tap .details": () => navigate("vantrel_router_admin/reportPreview"),
    "tap .sendLogs": () => navigate("vantrel_router_admin/report", { requestId: generateUUID() }),
  };
  protected override readsOnEveryOpen = false;
  protected override confirmsSave = false;
  protected override saveSettings = { spinner: false } as const;

  /** A report can be sent even when the consent cannot be read. */
  protected override body(): unknown {
    return html`
      ${this.sandbox.connectivity.isNodesRouter ? this.#consent() : nothing}
      <div class="sectionTitle logs">
        <h2>${t("Send network logs")}</h2>
        <button class="button plain details">${t("Details")}</button>
      </div>
      <p class="explanation">${t("Send a snapshot of your network to Vantrel customer support.")}</p>
      <button class="button primary sendLogs">${t("Send network logs")}</button>
    `;
  }

  protected override async read(): Promise<void> {
    // A router that does not support the consent is not asked for it, so the page opens without a
    // failed read.
    if (this.#hasConsent) await super.read();
  }

  protected override afterSave({ outcome }: SaveResult): void {
    // Only a confirmed save may clear the refusal noted for this router's serial number.
    if (outcome === "saved") dropRefusedConsent(this.sandbox.connectivity.getCredentials().serialNumber);
  }

  /**
   * Both conditions are needed: the card appears for any nodes router, but the switch works only
   * if its services include the one named here.
   */
  get #hasConsent(): boolean {
    return this.sandbox.connectivity.isNodesRouter && userConsentModel.isServiceSupported("/core/Core4");
  }

  #consent() {
    const isOn = this.#hasConsent && this.model.get("userConsent") === true;
    // Asks the shared model, not the draft, whether a value has been read. Until then the switch
    // stands off and disabled, so nobody can change a consent whose state is unknown.
    const isUsable = this.#hasConsent && userConsentModel.isKnown;
    return html`
      <div class="card">
        ${row({
          title: t("Diagnostic Information"),
          control: html`<input class="switch" type="checkbox" role="switch" .checked=${live(isOn)} ?disabled=${!isUsable} />`,
        })}
      </div>
      <p class="explanation">${t("Contribute to future improvements. Automatically report router errors to Vantrel. We won't use any information you submit for purposes other than to provide you with customer care and improve our products.")}</p>
    `;
  }
}
