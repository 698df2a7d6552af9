/*
 * Switches the router's automatic restart on or off and picks its interval. Both controls write to
 * a draft of the scheduled reboot settings, and the inherited save sends it. The interval list is
 * drawn only while the switch is on, and turning it off leaves the chosen interval in the draft. A
 * successful save is also reported as an event.
 */
import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { getScheduledRebootSettings } from "../../../../extensions/models/diagnosticsModel";
import type { SaveResult } from "../../../../extensions/saving/runSave";
import { ListBuilder } from "../../../../extensions/ui/forms/listBuilder";
import { helpLink } from "../../../../extensions/ui/help";
import { SettingsPage } from "../../../../extensions/views/settingsPage";
import { row } from "../../../../partials/row";
import { settings } from "../../../../runtime/settings";
import { t, text } from "../../../../runtime/text/translate";
import { getUrlForKbByArticle, linkToExternalWebsite } from "../../../../shared/sharedFunctions/webPages";

/** Whether the router restarts by itself, and how often. */
export class ScheduledRestart extends SettingsPage<typeof getScheduledRebootSettings> {
  override viewName = "scheduledRestart";
  override headerText = "Scheduled Restart";
  override confirmationMessage = text("Saved.");
  override model = this.draftOf(getScheduledRebootSettings);
  /**
   * The new value is the opposite of the draft's, not the state of the checkbox, so the two must
   * agree before each tap.
   */
  override events = {
    "change .switch": () =>
      this.model.set("isScheduledRebootEnabled", !this.model.get("isScheduledRebootEnabled")),
  };
  protected override readsOnEveryOpen = false;
  protected override saveSettings = { spinner: { title: text("Setting Scheduled Restart...") } };
  #intervals!: ListBuilder<typeof getScheduledRebootSettings>;

  override beforeRender(): void {
    const attr = "rebootInterval";
    // Built once per render preparation and kept in a field, so redraws caused by the switch reuse
    // the same list.
    this.#intervals = new ListBuilder(this, {
      attr,
      setValue: (interval) => this.model.setAt(attr, interval),
    });
  }

  override content() {
    // live compares with the checkbox's actual state instead of the last drawn value. A tap flips
    // the box outside the template, and without live a draft that is reset could leave it flipped.
    const isOn = this.model.get("isScheduledRebootEnabled");
    return html`
      <div class="card">
        ${row({ title: t("Scheduled Restart"), control: html`<input class="switch" type="checkbox" role="switch" .checked=${live(isOn)} />` })}
      </div>
      ${isOn ? this.#intervals.build() : nothing}
      <p class="explanation">${t("We can restart your system weekly or monthly to keep things fresh. We do it overnight to minimize disruption.")}</p>
      ${helpLink(t("Learn more"))}
    `;
  }

  override goToHelp(): void {
    linkToExternalWebsite(getUrlForKbByArticle(settings.scheduledRestartArticle));
  }

  /**
   * Reports saved settings only, as a shallow copy of the attributes. Where no mintReport exists,
   * the call is skipped.
   */
  protected override afterSave({ outcome }: SaveResult): void {
    if (outcome === "saved")
      this.sandbox.mintReport?.logEvent("ScheduledRestart", { ...this.model.attributes });
  }
}
