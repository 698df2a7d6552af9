import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { type SmbSettings, smbSettings } from "../../../extensions/models/externalStorage";
import type { SaveResult } from "../../../extensions/saving/runSave";
import { SettingsPage } from "../../../extensions/views/settingsPage";
import { row } from "../../../partials/row";
import { t } from "../../../runtime/text/translate";

/** Whether the shared drives ask for a user name and a password. */
export class Authentication extends SettingsPage<SmbSettings> {
  override viewName = "authentication";
  override headerText = "Authentication";
  override model = this.draftOf(smbSettings);
  override editOnly = true;
  override events = { "change .switch": () => this.model.set("isAnonymousAccessEnabled", this.#isOn) };

  get #isOn(): boolean {
    return !this.model.get("isAnonymousAccessEnabled");
  }

  /** The error handler has named the reason above the form, but not that nothing was saved. */
  protected override afterSave({ outcome }: SaveResult): void {
    if (outcome === "refused") this.showFailure(t("Your data has not been saved. Please try again."));
  }

  override cancel(): void {
    this.model.errorHandler.clear();
    super.cancel();
  }

  override content() {
    const control = html`<input class="switch" type="checkbox" role="switch" .checked=${live(this.#isOn)} />`;
    return html`
      <div class="card form">${row({ title: t("Authentication"), control })}</div>
      ${this.#isOn ? html`<div class="card">${this.form.build(["username", "password"])}</div>` : nothing}
    `;
  }
}
