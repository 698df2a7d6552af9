import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { type SmbSettings, smbSettings } from "../../../extensions/models/externalStorage";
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

  override content() {
    const control = html`<input class="switch" type="checkbox" role="switch" .checked=${live(this.#isOn)} />`;
    return html`
      <div class="card">${row({ title: t("Authentication"), control })}</div>
      ${this.#isOn ? html`<div class="card">${this.form.build(["username", "password"])}</div>` : nothing}
    `;
  }
}
