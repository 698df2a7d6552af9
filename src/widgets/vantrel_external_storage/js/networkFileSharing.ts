/*
 * Draws a single switch for file sharing, whose value lives in a draft that starts as off. A
 * change flips the draft, and the switch is drawn from it again.
 */
import { html } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { VantrelModel } from "../../../extensions/models/vantrelModel";
import { SettingsPage } from "../../../extensions/views/settingsPage";
import { row } from "../../../partials/row";
import { create } from "../../../runtime/create";
import { t } from "../../../runtime/text/translate";

class FileSharing extends VantrelModel<{ isFileSharingEnabled: boolean }> {
  override defaults = () => ({ isFileSharingEnabled: false });
}

/** No screen leads here: the router has no action for this switch, so Save sends nothing and confirms nothing. */
export class NetworkFileSharing extends SettingsPage<FileSharing> {
  override viewName = "networkFileSharing";
  override headerText = "Network File Sharing (SMB)";
  override model = this.draftOf(create(FileSharing));
  override events = { "change .switch": () => this.model.set("isFileSharingEnabled", !this.#isOn) };

  get #isOn(): boolean {
    return this.model.get("isFileSharingEnabled");
  }

  /**
   * Takes the place of the inherited save. The draft is left as it is, so the switch keeps its
   * position until Cancel.
   */
  override async save(): Promise<boolean> {
    return false;
  }

  override content() {
    // A tap changes the checkbox itself, so live compares with its actual state and not with the
    // value drawn last.
    const control = html`<input class="switch" type="checkbox" role="switch" .checked=${live(this.#isOn)} />`;
    return html`<div class="card">${row({ title: t("Network File Sharing (SMB)"), control })}</div>`;
  }
}
