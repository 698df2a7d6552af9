/*
 * Draws the settings screen for prioritized devices and applications, and saves changes to them.
 * Drawing reads the device collection, the quality-of-service settings and the speed check's
 * record; events from the device collection and that record trigger a redraw. New rules travel as
 * a function: saveDevices stores it, and send calls it inside saveByDevice once the router's
 * present rules have been read again. A save that takes priority from off to on then starts a
 * speed check on models that have one.
 */
import priority from "icon:keyboard_double_arrow_up";
import gaming from "icon:sports_esports";
import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { repeat } from "lit-html/directives/repeat.js";
import { devPriSpeedTestModel } from "../../../extensions/models/account/speedTest";
import { deviceCollection } from "../../../extensions/models/devicelist/deviceCollection";
import { qosSettingsModel } from "../../../extensions/models/qos";
import type { SaveResult } from "../../../extensions/saving/runSave";
import { helpLink } from "../../../extensions/ui/help";
import { SettingsPage } from "../../../extensions/views/settingsPage";
import { icon } from "../../../partials/icon";
import { readState } from "../../../partials/readState";
import { row } from "../../../partials/row";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { settings } from "../../../runtime/settings";
import { markup, t, text } from "../../../runtime/text/translate";
import {
  cancelDeleteDevice,
  deletableRow,
  deleteDevice,
} from "../../../shared/sharedFunctions/deletableList";
import { sortStringsAsc } from "../../../shared/sharedFunctions/values";
import { linkToExternalWebsite } from "../../../shared/sharedFunctions/webPages";
import type { RuleLists } from "../screens";
import { type Entry, limit, prioritizedEntries, rulesWithout, withPresentAddresses } from "./entries";
import { type QosDraft, saveByDevice } from "./save";
import { speedArea } from "./speedArea";
import { readLatestResult, resumeSpeedTest, runSpeedTest, speedCheckEvents } from "./speedCheck";
import { hasQos, hasSpeedTest, hasVideoCalls, isGaming } from "./support";

const helpArticle = `${settings.website}/support-article?articleNum=49889`;

/** The devices and applications whose traffic goes first, and the switch for all of them */
export class PriorityByDevice extends SettingsPage<QosDraft, OptionsOf<"vantrel_prioritization">> {
  override viewName = "devicePrioritizationIndex";
  /**
   * The switch shows and edits this draft, while the lock, the speed area and the footer read
   * qosSettingsModel itself, so an unsaved edit does not move them.
   */
  override model = this.draftOf(qosSettingsModel);
  override isEditable = false;
  protected override readsOnEveryOpen = false;
  protected override confirmsSave = false;
  /**
   * Set by a save that also switched video calls off, and kept through later saves until the
   * screen closes, so the notice stays readable.
   */
  #hasEndedVideoCalls = false;
  /**
   * Tells a failed read from one still under way: withoutDevices shows a retry for the first and a
   * spinner for the second.
   */
  #hasDeviceReadFailed = false;
  /**
   * A function rather than finished lists, because the rules must be worked out from what the
   * router holds at the moment of writing. Undefined while the switch alone is being saved.
   */
  #rulesToSave: (() => RuleLists) | undefined;
  /** The key of the entry that a save is about to remove */
  #leaving: string | undefined;

  override events = {
    "change .switch": (_: Event, control: HTMLElement) =>
      this.saveValue("isQoSEnabled", (control as HTMLInputElement).checked),
    "tap .addDevices": () => this.navigate("vantrel_prioritization/prioritizeDevices", { parentView: this }),
    "tap .deletableItem .delete": (_: Event, control: HTMLElement) => this.#remove(control),
    "tap .deletableItem .cancel": (_: Event, control: HTMLElement) => cancelDeleteDevice(control),
  };

  override beforeRender(): void {
    // Not awaited, so opening does not wait for the router. The timestamp it records lets
    // runSpeedTest skip measuring when the result is at most 30 minutes old.
    if (hasSpeedTest()) void readLatestResult();
  }

  override afterOpen(): void {
    if (!deviceCollection.isDeviceCollectionInitialized()) void this.#readDevices();
    if (hasSpeedTest()) resumeSpeedTest();
    this.update();
  }

  override listen(): void {
    this.listenTo(deviceCollection, "collectionSync", () => this.update());
    this.listenTo(devPriSpeedTestModel, "change", () => this.update());
    this.listenTo(speedCheckEvents, "saveFailed", (message: string) => this.showFailure(message));
  }

  override afterClose(): void {
    this.#hasEndedVideoCalls = false;
  }

  async #readDevices(): Promise<void> {
    this.#hasDeviceReadFailed = false;
    this.update();
    // The rejection is swallowed because the next line judges the outcome by whether the
    // collection is initialized. The update before it swaps a shown failure for the spinner during
    // a retry.
    await deviceCollection.fetch().catch(() => {});
    this.#hasDeviceReadFailed = !deviceCollection.isDeviceCollectionInitialized();
    this.update();
  }

  override title() {
    return isGaming() ? t("Mobile Gaming") : t("Priority By Device");
  }

  get #entries(): Entry[] {
    // The filter yields a new array, so the in-place sort leaves the list from prioritizedEntries
    // alone. Leaving out the departing entry also affects the counts: removing the last one shows
    // the introduction at once.
    return prioritizedEntries()
      .filter(({ key }) => key !== this.#leaving)
      .sort((a, b) => sortStringsAsc(a.name.toLowerCase(), b.name.toLowerCase()));
  }

  override content() {
    if (!deviceCollection.isDeviceCollectionInitialized()) return this.#withoutDevices();
    const entries = this.#entries;
    // It may be on for a device that is gone.
    const isLeftOn = entries.length === 0 && qosSettingsModel.get("isQoSEnabled");
    return html`
      ${isLeftOn ? this.#switch() : nothing}
      ${entries.length === 0 ? introduction() : this.#settings(entries)}
      ${helpLink(isGaming() ? t("Learn more about Mobile Gaming") : t("Learn more about Priority By Device"))}
    `;
  }

  override footer() {
    if (!qosSettingsModel.isKnown || !deviceCollection.isDeviceCollectionInitialized()) return nothing;
    const { length } = this.#entries;
    const label = length === 0 ? t("Add a Device") : length < limit ? t("Add") : t("Change");
    // The lock applies only when entries are listed. With an empty list the button stays usable
    // even while a speed check runs.
    return html`
      <footer>
        <button class="button primary addDevices" ?disabled=${length > 0 && areDevicesLocked()}>${label}</button>
      </footer>
    `;
  }

  /** Without the devices the rules would look empty, and the next save would drop them. */
  #withoutDevices() {
    if (!this.#hasDeviceReadFailed) {
      return html`<div class="loading" role="status"><div class="spinner"></div>${t("Please wait...")}</div>`;
    }
    return readState(t("These settings could not be loaded."), () => this.#readDevices());
  }

  #switch() {
    // During an automatic check the switch is blocked until the first progress report clears
    // userActionDisabled; after that it can be turned off midway. A manual check blocks it to the
    // end.
    const { userActionDisabled, isManual } = devPriSpeedTestModel.attributes;
    // A tap changes the checkbox without lit-html knowing. With live, the value is compared with
    // the real element, so after a failed save the box returns to the model's state.
    const control = html`
      <input
        class="switch"
        type="checkbox"
        role="switch"
        .checked=${live(this.model.get("isQoSEnabled"))}
        ?disabled=${userActionDisabled || isManual}
      />
    `;
    return html`<div class="card">${row({ title: t("Prioritize Devices"), control })}</div>`;
  }

  #settings(entries: readonly Entry[]) {
    const entry = ({ key, name, address, drawing }: Entry) =>
      html`<li>${deletableRow({ id: key, title: name, subtitle: html`<bdi>${address}</bdi>`, picture: drawing })}</li>`;
    // Keying the rows by entry keeps each row's elements with its own entry when the list shrinks
    // or is reordered.
    return html`
      ${this.#hasEndedVideoCalls ? html`<p class="card padded turnedOff" role="status">${t("We turned OFF Video Calls")}</p>` : nothing}
      ${this.#switch()}
      ${hasQos() && !hasVideoCalls() ? speedNote() : nothing}
      ${hasSpeedTest() ? speedArea(qosSettingsModel.get("isQoSEnabled")) : nothing}
      <fieldset class="entries" ?disabled=${areDevicesLocked()}>
        <ul class="card">${repeat(entries, ({ key }) => key, entry)}</ul>
      </fieldset>
    `;
  }

  override goToHelp(): void {
    if (isGaming()) this.navigate("vantrel_prioritization/helpInfo");
    else linkToExternalWebsite(helpArticle);
  }

  #remove(control: HTMLElement): void {
    const key = control.closest<HTMLElement>(".deletableItem")?.dataset["id"] ?? "";
    // Nothing is saved here directly; the save waits until deleteDevice calls the function it is
    // given.
    deleteDevice(control, () => this.#saveWithout(key), this.$(".addDevices"));
  }

  /** The entry comes back if the router keeps it. */
  async #saveWithout(key: string): Promise<void> {
    // Must be set before updateNow, so that the row is gone while the save runs. Clearing it
    // afterwards lets the rules alone decide what is listed.
    this.#leaving = key;
    this.updateNow();
    await this.saveDevices(() => rulesWithout(key));
    this.#leaving = undefined;
    this.update();
  }

  /** Saves other rules. The switch follows them. Gives the failure's message, which is empty after a success. */
  async saveDevices(rules: () => RuleLists): Promise<string> {
    // A second call would overwrite the rules that the running save has yet to pick up, so it is
    // turned away with a message.
    if (this.isSaving) return t("Your data has not been saved. Please try again.");
    this.#rulesToSave = rules;
    await this.save();
    // Cleared after success and failure alike; otherwise a later save of the switch would apply
    // these rules again.
    this.#rulesToSave = undefined;
    this.update();
    return this.failure;
  }

  protected override async send(): Promise<SaveResult> {
    let wasOn = false;
    const result = await saveByDevice(this.model, { spinner: { title: text("Saving...") } }, () => {
      // Read inside the callback, after the router's record has been fetched again, so a change
      // made elsewhere counts as the earlier state.
      wasOn = qosSettingsModel.get("isQoSEnabled");
      const rules = this.#rulesToSave?.();
      if (rules) {
        // Without an entry the screen shows no switch that could turn it off again.
        const turnsOn = hasSpeedTest() && !wasOn && rules.applicationRules.length > 0;
        // The switch is derived from the new rules: one device rule turns it on whatever it was
        // before, and two empty lists turn it off.
        this.model.set({ ...rules, isQoSEnabled: turnsOn || rules.deviceRules.length > 0 });
      }
      // Stands outside the condition so that a save of the switch alone passes through it too, and
      // after the set above, which would otherwise overwrite its result.
      this.model.set("deviceRules", withPresentAddresses(this.model.get("deviceRules")));
    });
    if (result.hasEndedOther) this.#hasEndedVideoCalls = true;
    if (result.outcome !== "saved") {
      this.model.undo();
      return result;
    }
    for (const device of deviceCollection.models) device.setPrioritized();
    // Only the step from off to on needs a measurement. Removing one of two devices while priority
    // is on leaves wasOn true, and no check starts.
    if (hasSpeedTest() && !wasOn && qosSettingsModel.get("isQoSEnabled")) runSpeedTest();
    return result;
  }
}

/** The list cannot be changed while prioritization is off, or while its speed is measured. */
function areDevicesLocked(): boolean {
  // Without a speed test both kinds of rule count; with one, only device rules do. For example,
  // with priority off, no device rules and two application rules, the list is locked in the first
  // case and open in the second.
  const { isQoSEnabled, deviceRules, applicationRules } = qosSettingsModel.attributes;
  if (!hasSpeedTest()) return !isQoSEnabled && deviceRules.length + applicationRules.length > 0;
  return devPriSpeedTestModel.get("running") || (!isQoSEnabled && deviceRules.length > 0);
}

const speedNote = () => html`
  <p class="explanation">
    ${markup(
      "<span>Note:</span> Prioritization works best with limited internet connections. We recommend turning it off if your speed is 200 Mbps or greater.",
    )}
  </p>
`;

function introduction() {
  // The fallback applies when the model holds no number; a zero would be kept. Only the gaming
  // text shows this value.
  const maxPrioritizedDevices = qosSettingsModel.get("maxPrioritizedDevices") ?? limit;
  const lines = isGaming()
    ? [
        t("Reduce latency for better gameplay by giving WiFi priority to specific phones and tablets."),
        markup("Tap <span>Add a Device</span> and choose up to {maxPrioritizedDevices}", {
          maxPrioritizedDevices,
        }),
      ]
    : [
        t(
          "Add up to 3 devices to prioritize. Devices not on this list will share what's left of your internet capacity.",
        ),
      ];
  return html`
    <div class="introduction">${icon(isGaming() ? gaming : priority)} ${lines.map((line) => html`<p>${line}</p>`)}</div>
  `;
}
