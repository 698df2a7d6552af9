/*
 * Lets the user tick devices and applications for priority, up to the limit, and hands the result
 * to the screen before. #selection holds the present ticks and #atOpening those at the last
 * render; taps, Cancel and reopening go through #select, which shows the editing bar when the two
 * differ. On saving, parentView gets a function, not finished rules, so that they are made from
 * the settings as they stand when it is called.
 */
import { html, nothing } from "lit-html";
import { devicelist } from "../../../extensions/models/devicelist";
import { qosSettingsModel } from "../../../extensions/models/qos";
import { FailureBanner } from "../../../extensions/saving/failureBanner";
import { announceEditing, EditingBar } from "../../../extensions/ui/forms/editingBar";
import { icon } from "../../../partials/icon";
import { isEqual } from "../../../runtime/paths";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { t } from "../../../runtime/text/translate";
import { LongListPage } from "../../../shared/longList";
import { applicationEntry, deviceEntry, type Entry, limit, prioritizedEntries, rulesFor } from "./entries";
import "../../../shared/listDevice.css";

type Options = OptionsOf<"vantrel_prioritization/prioritizeDevices">;
type Choice = "on" | "off" | "disabled";

const prioritizedKeys = () => prioritizedEntries().map(({ key }) => key);

const choiceRow = ({ key, name, address, drawing }: Entry, choice?: Choice) => html`
  <button class="row tickable" role="checkbox" aria-checked=${choice === "on"} data-key=${key} ?disabled=${choice === "disabled"}>
    <span class="disc">${icon(drawing)}</span>
    <span class="text">
      <bdi class="title">${name}</bdi>
      ${address ? html`<span class="subtitle"><bdi>${address}</bdi></span>` : nothing}
    </span>
  </button>
`;

/** Chooses the devices and applications that get priority. The screen before saves them. */
export class AddDevices extends LongListPage<Options> {
  override viewName = "addDevices";
  override headerText = "Add Devices";
  override isEditable = true;
  override holdsPolling = true;
  override shouldReinitialize = "forward" as const;
  readonly #bar = new EditingBar(this, {
    save: () => this.#save(),
    // Going back to the keys from the opening also hides the bar, because #select then finds no
    // difference.
    cancel: () => this.#select(this.#atOpening),
  });
  readonly #failure = new FailureBanner(this);
  #parentView!: Options["parentView"];
  /** Keys of entries, in the order in which they were chosen */
  #selection: readonly string[] = [];
  #atOpening: readonly string[] = [];
  #isSaving = false;

  override events = {
    "tap .tickable": (_: Event, { dataset }: HTMLElement) => this.#flip(dataset["key"] ?? ""),
  };

  override beforeRender(): void {
    // Keeps the earlier parent when the options of a new render name none.
    this.#parentView = this.options.parentView ?? this.#parentView;
    this.#atOpening = prioritizedKeys();
    this.#selection = this.#atOpening;
    this.#failure.show("");
  }

  override finishOpen(): void {
    // afterClose has hidden the bar. Selecting the same keys again brings it back if there are
    // unsaved choices.
    this.#select(this.#selection);
    this.#failure.restore();
  }

  override afterClose(): void {
    this.#showBar(false);
  }

  override content() {
    const applications = qosSettingsModel.get("applicationRules").map(applicationEntry);
    const devices = this.rows(
      devicelist.sortedDevices.allNonGuestDevices,
      (device, choice?: Choice) => choiceRow(deviceEntry(device), choice),
      (device) => this.#choiceOf(device.get("deviceID")),
    );
    const fromTheWeb = html`
      <h2 class="sectionTitle">${t("Added from the web")}</h2>
      <ul class="card">${applications.map((entry) => html`<li>${choiceRow(entry, this.#choiceOf(entry.key))}</li>`)}</ul>
    `;
    return html`
      <h2 class="sectionTitle">${t("Select up to 3 devices")}</h2>
      <ul class="card">${devices}</ul>
      ${applications.length > 0 ? fromTheWeb : nothing}
    `;
  }

  #choiceOf(key: string): Choice {
    // Ticked entries are looked for first, so they can still be unticked at the limit. With A, B
    // and C chosen, A is "on" and D is "disabled".
    if (this.#selection.includes(key)) return "on";
    return this.#selection.length >= limit ? "disabled" : "off";
  }

  #flip(key: string): void {
    const choice = this.#choiceOf(key);
    // A "disabled" entry matches neither branch, so a tap on it changes nothing.
    if (choice === "on") this.#select(this.#selection.filter((other) => other !== key));
    else if (choice === "off") this.#select([...this.#selection, key]);
  }

  #select(keys: readonly string[]): void {
    // The ticks are frozen during a save, because the function given to saveDevices reads
    // #selection only when it is called.
    if (this.#isSaving) return;
    this.#selection = keys;
    this.#showBar(!isEqual(keys, this.#atOpening));
    this.update();
  }

  #showBar(isShown: boolean): void {
    const hasChanged = isShown ? this.#bar.show() : this.#bar.hide();
    // Announced just when the bar has really changed, not again for each further tick.
    if (hasChanged) announceEditing(this, isShown);
  }

  async #save(): Promise<void> {
    if (this.#isSaving) return;
    this.#isSaving = true;
    this.#failure.show("");
    const failure = await this.#parentView.saveDevices(() => {
      // What was given priority elsewhere in the meantime had no tick here, and keeps it.
      const arrived = prioritizedKeys().filter((key) => !this.#atOpening.includes(key));
      // If A had priority at the opening, B was ticked here and R came from the web, the keys are
      // A, B and R. The Set drops the duplicate when B was added elsewhere too.
      return rulesFor([...new Set([...this.#selection, ...arrived])]);
    });
    // Cleared before the outcome is handled, so that after a failure the ticks can be changed and
    // saved again.
    this.#isSaving = false;
    if (failure) this.#failure.show(failure);
    else if (this.isOpen) this.backButtonCallback();
  }
}
