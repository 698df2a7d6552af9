/*
 * Shows a single switch for the priority of video calls and stores a flip of it right away,
 * without an edit mode. The change event passes the checkbox state to saveValue, and send hands
 * the model to saveVideoCalls. If that save has also ended priority by device, content shows a
 * notice about it until the screen closes.
 */
import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { lvvpSettingsModel } from "../../../extensions/models/qos";
import type { SaveResult } from "../../../extensions/saving/runSave";
import { helpLink } from "../../../extensions/ui/help";
import { SettingsPage } from "../../../extensions/views/settingsPage";
import { row } from "../../../partials/row";
import { t, text } from "../../../runtime/text/translate";
import { getUrlForKbByArticle, linkToExternalWebsite } from "../../../shared/sharedFunctions/webPages";
import { type LvvpDraft, saveVideoCalls } from "./save";

const helpArticle = 203482;

/** Switches the priority of video calls. */
export class VideoCalls extends SettingsPage<LvvpDraft> {
  override viewName = "videoCalls";
  override headerText = "Video Calls";
  override model = this.draftOf(lvvpSettingsModel);
  override isEditable = false;
  protected override readsOnEveryOpen = false;
  protected override confirmsSave = false;
  #hasEndedByDevice = false;

  override events = {
    "change .switch": (_: Event, control: HTMLElement) =>
      this.saveValue("isEnabled", (control as HTMLInputElement).checked),
  };

  override afterClose(): void {
    this.#hasEndedByDevice = false;
  }

  override content() {
    const isOn = this.model.get("isEnabled");
    // live compares with the checkbox itself and not with the value drawn last. If the user has
    // flipped the switch but the model still holds the old value, the next draw therefore sets it
    // back.
    const control = html`<input class="switch" type="checkbox" role="switch" .checked=${live(isOn)} />`;
    return html`
      ${this.#hasEndedByDevice ? html`<p class="card padded turnedOff" role="status">${t("We turned OFF priority by device")}</p>` : nothing}
      <div class="card">${row({ title: t("Video Calls"), control })}</div>
      <p class="explanation">
        ${t("Give devices using Zoom and Microsoft Teams video calls priority over all other devices on your WiFi.")}
      </p>
      ${helpLink(t("Learn more about prioritizing Video Calls"))}
    `;
  }

  override goToHelp(): void {
    linkToExternalWebsite(getUrlForKbByArticle(helpArticle));
  }

  protected override async send(): Promise<SaveResult> {
    const result = await saveVideoCalls(this.model, { spinner: { title: text("Saving...") } });
    // Only ever raised here: a second save that ends nothing leaves the notice standing.
    if (result.hasEndedOther) this.#hasEndedByDevice = true;
    return result;
  }
}
