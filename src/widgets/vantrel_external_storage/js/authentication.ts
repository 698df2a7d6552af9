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
  override events = { "change .switch": () => this.#flip() };
  /** The fields are checked also while authentication is off, so those with an error stay on the screen. */
  #keepsFields = false;

  #flip(): void {
    this.#keepsFields = !this.model.isValid();
    this.model.set("isAnonymousAccessEnabled", this.#isOn);
  }

  get #isOn(): boolean {
    return !this.model.get("isAnonymousAccessEnabled");
  }

  /** The error handler has named the reason above the form, but not that nothing was saved. */
  protected override afterSave({ outcome }: SaveResult): void {
    this.#keepsFields = false;
    this.update();
    if (outcome === "refused") this.showFailure(t("Your data has not been saved. Please try again."));
  }

  override cancel(): void {
    this.#keepsFields = false;
    this.model.errorHandler.clear();
    super.cancel();
  }

  override content() {
    const control = html`<input class="switch" type="checkbox" role="switch" .checked=${live(this.#isOn)} />`;
    const showsFields = this.#isOn || this.#keepsFields;
    return html`
      <div class="card form">${row({ title: t("Authentication"), control })}</div>
      ${showsFields ? html`<div class="card">${this.form.build(["username", "password"])}</div>` : nothing}
    `;
  }
}
