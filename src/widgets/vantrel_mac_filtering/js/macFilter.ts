/*
 * Shows the filter's mode and addresses, and edits a draft of them that reaches the router only on
 * Save. Edit mode opens the way to the address field, the mode screen and the device picker, and
 * the back key then cancels. A save first runs `confirmSave`, which adds what is still in the
 * field and asks the user, then `write`, which checks the draft against the router's present
 * state, and `afterSave`, which ends editing if it worked.
 */
import unknownDevice from "icon:help";
import { html, nothing } from "lit-html";
import { repeat } from "lit-html/directives/repeat.js";
import { devicelist } from "../../../extensions/models/devicelist";
import { refuseSave } from "../../../extensions/models/requests";
import { type MacFilterModel, macFilterModel } from "../../../extensions/models/wireless/macFilter";
import type { SaveResult } from "../../../extensions/saving/runSave";
import { saveSpinners } from "../../../extensions/saving/saveSpinners";
import { macFilterMode } from "../../../extensions/stringsMap/wireless";
import { helpLink } from "../../../extensions/ui/help";
import { SettingsPage } from "../../../extensions/views/settingsPage";
import { editField } from "../../../partials/field";
import { row } from "../../../partials/row";
import { t } from "../../../runtime/text/translate";
import { drawingOf } from "../../../shared/deviceIcons";
import {
  cancelDeleteDevice,
  deletableRow,
  deleteDevice,
} from "../../../shared/sharedFunctions/deletableList";
import { Failure } from "../../../vrex-js/failure";
import { getDeviceMacAddress } from "./ownAddress";

/**
 * Joins the pairs of hex digits it finds, whatever stands between them: "AA-BB-CC-DD-EE-01" and
 * "AABBCCDDEE01" both give "AA:BB:CC:DD:EE:01". The text must be in upper case already, since "aa"
 * matches nothing. It does not check the number of pairs.
 */
const formatMacAddress = (typed: string): string => typed.match(/[\dA-F]{2}/g)?.join(":") ?? "";

/** The filter's mode and its list. Nothing can be changed before a tap on Edit. */
export class MacFilter extends SettingsPage<MacFilterModel> {
  override viewName = "macFilter";
  override headerText = "Wi-Fi MAC Filters";
  override model = this.draftOf(macFilterModel);
  /** The header is this screen's own: Cancel shows before there are edits. */
  override isEditable = false;
  override outSideHelpInfo = "vantrel_advanced_settings/helpInfo" as const;
  override helpOptions = { helpOption: "macFiltering" };
  protected override saveSettings = { spinner: saveSpinners.macFilter };
  editing = false;
  /** Holds and checks the typed address, which is no edit until it is added. */
  readonly #entry = macFilterModel.draft();
  /**
   * Empty means no error. It is kept apart from the entry, because a duplicate is an error that
   * the entry's own check cannot see.
   */
  #entryError = "";

  override events = {
    "tap .startEditing": () => this.editMode(),
    "tap .cancelEditing": () => this.cancel(),
    "tap .saveFilter": () => this.save(),
    "input input": (_: Event, input: HTMLElement) => this.#enter((input as HTMLInputElement).value),
    "tap .optional-link": () => this.addMacAddress(),
    "tap .deletableItem .delete": (_: Event, button: HTMLElement) => this.removeMacAddress(button),
    "tap .deletableItem .cancel": (_: Event, button: HTMLElement) => cancelDeleteDevice(button),
  };

  override listen(): void {
    // The names and pictures of the rows come from the device list, so they can change while the
    // screen is open.
    this.listenTo(devicelist.deviceCollection, "collectionSync", () => this.update());
  }

  override finishOpen(): void {
    // `editing` outlasts a visit to the mode screen or the picker. Setting it again on return
    // renews the back key command to match.
    this.#setEditing(this.editing);
  }

  override onEnterKey(): void {
    this.addMacAddress();
  }

  // What the screen shows

  override headerStart(): unknown {
    return this.editing ? html`<button class="cancelEditing">${t("Cancel")}</button>` : undefined;
  }

  override headerAction(): unknown {
    return this.editing
      ? html`<button class="saveFilter" ?disabled=${!this.hasEdits}>${t("Save")}</button>`
      : html`<button class="startEditing" ?disabled=${!macFilterModel.isKnown}>${t("Edit")}</button>`;
  }

  override content() {
    // These are the draft's values, so a changed mode or list shows before it is saved.
    const { macFilterMode: mode, macAddresses } = this.model.attributes;
    const title = t(macFilterMode[mode]?.label ?? mode);
    return html`
      <h2 class="sectionTitle">${t("Wi-Fi MAC Filter Status")}</h2>
      <div class="card">
        ${row(this.editing ? { title, view: "vantrel_mac_filtering/macFilterModeView" } : { title })}
      </div>
      ${this.editing ? this.#entryArea() : nothing}
      ${
        macAddresses.length > 0
          ? html`
            <h2 class="sectionTitle">${t("Filtered Devices")}</h2>
            <ul class="card">${repeat(macAddresses, String, (address) => html`<li>${this.#addressRow(address)}</li>`)}</ul>
          `
          : nothing
      }
      ${helpLink(t("Learn more about Wi-Fi MAC Filters"))}
    `;
  }

  #entryArea(): unknown {
    // A full list turns off the whole group, the typed field as well as the way to the picker.
    const isFull = this.model.room <= 0;
    return html`
      ${isFull ? html`<p class="explanation" role="status">${t("Maximum number of MAC addresses added.")}</p>` : nothing}
      <fieldset class="group" ?disabled=${isFull}>
        <div class="card">
          ${editField({
            id: "macFilterAddress",
            name: "macAddress",
            label: t("MAC address"),
            placeholder: t("Enter MAC Address"),
            maxlength: 17,
            value: this.#entry.get("macAddress"),
            error: this.#entryError,
            isInvalid: this.#entryError !== "",
            link: t("Add a Rule"),
          })}
          ${row({ title: t("Select from device list"), view: "vantrel_mac_filtering/deviceListView" })}
        </div>
      </fieldset>
    `;
  }

  #addressRow(address: string): unknown {
    const device = devicelist.deviceCollection.getByAddress(address);
    const shown = {
      title: device?.get("deviceName") ?? t("Unknown device"),
      subtitle: html`<bdi>${address}</bdi>`,
      picture: device ? drawingOf(device.get("deviceIcon")) : unknownDevice,
    };
    // `removeMacAddress` reads this `id` back from the row to know which address to take out.
    return this.editing ? deletableRow({ ...shown, id: address }) : row(shown);
  }

  // Editing

  editMode(): void {
    this.hideConfirmationMsg();
    this.#setEditing(true);
  }

  override cancel(): void {
    // A running save still works with the draft, so it must not be cancelled under it.
    if (this.isSaving) return;
    super.cancel();
    this.#enter("");
    this.#setEditing(false);
  }

  #setEditing(editing: boolean): void {
    this.editing = editing;
    if (editing)
      this.addBackButtonCommand(
        "cancel",
        () => this.cancel(),
        () => this.isOpen && this.editing,
      );
    else this.removeBackButtonCommand("cancel");
    this.update();
  }

  #enter(text: string, error = ""): void {
    this.#entry.set("macAddress", text);
    this.#entryError = error;
    this.update();
  }

  /** False if what was typed is no address. */
  addMacAddress(): boolean {
    const typed = this.#entry.get("macAddress").trim().toUpperCase();
    // Nothing to add is no error: an empty field or a full list must not hold up a save.
    if (typed === "" || this.model.room <= 0) return true;
    // `validate` looks at the text in the entry, so it has to be set first. The text itself is
    // checked and not `address`, from which the formatting has already dropped whatever is no hex
    // pair.
    this.#entry.set("macAddress", typed);
    const address = formatMacAddress(typed);
    const invalid = this.#entry.validate()?.["macAddress"];
    if (invalid) this.#enter(typed, invalid);
    else if (this.model.isMacOnList(address))
      this.#enter(typed, t("This MAC Address already exists in the list."));
    else {
      this.model.addAddresses([address]);
      this.#enter("");
    }
    // A duplicate shows its error but still returns true: the address is on the list, so a save
    // can go on.
    return !invalid;
  }

  removeMacAddress(button: HTMLElement): void {
    // Read now, because the callback may run when the row is no longer there.
    const address = button.closest<HTMLElement>(".deletableItem")?.dataset["id"];
    deleteDevice(button, () => {
      // The list is read inside the callback, so of two removals in quick succession the later one
      // does not bring back the earlier one's address.
      this.model.set(
        "macAddresses",
        this.model.get("macAddresses").filter((each) => each !== address),
      );
      this.updateNow();
    });
  }

  // Saving

  protected override async confirmSave(): Promise<boolean> {
    const mode = this.model.get("macFilterMode");
    // The typed address is added first, so that the questions below already count it. One that is
    // invalid stops the save, except when the filter is being turned off.
    if (!this.addMacAddress() && mode !== "Disabled") return false;
    if (mode === "Disabled") return true;
    const { connectivity, dialog } = this.sandbox;
    const buttonLabels = { cancel: t("Cancel"), confirm: t("Yes") };

    // The router knows the phone's address only while the phone is on its network. If there is no
    // address, the lock-out question is skipped.
    const myMacAddress = connectivity.isBehindRouter ? await getDeviceMacAddress() : undefined;
    // Both sides are true for a phone on a Deny list and both are false for one missing from an
    // Allow list. These are the two ways to lock oneself out.
    if (myMacAddress && this.model.isMacOnList(myMacAddress) === (mode === "Deny")) {
      const message = t("This will deny access for the device you are currently using.");
      if (!(await dialog.alert({ title: t("Are you sure?"), message, buttonLabels }))) return false;
    }
    // Compared with the last known saved mode: a change to the list alone does not ask about WPS,
    // but a switch from Allow to Deny does.
    if (mode === macFilterModel.get("macFilterMode")) return true;
    const message = t("Enabling MAC filtering will disable WPS. Do you want to continue?");
    return dialog.alert({ message, buttonLabels });
  }

  /** Under the other mode the list means the opposite. If another phone has switched it, the user has to look again. */
  protected override async write(): Promise<void> {
    // Has to be read before `reread` replaces it, or a switch by another phone could not be
    // noticed.
    const known = macFilterModel.get("macFilterMode");
    const chosen = this.model.get("macFilterMode");
    await macFilterModel.reread().catch(refuseSave);
    // Puts this draft's edits on top of the list just read, so that another phone's additions and
    // removals are kept.
    this.model.rebase();
    const mode = macFilterModel.get("macFilterMode");
    // If Deny was known and chosen but the router now says Allow, the save is refused. If the
    // other phone has switched to the very mode chosen here, it goes on. After a refusal the new
    // mode is the known one, so a second try can pass.
    if (mode !== known && mode !== chosen) throw new Failure("refused");
    await super.write();
  }

  protected override afterSave({ outcome }: SaveResult): void {
    // After a failed save the screen stays in editing mode with its draft, ready for another try.
    if (outcome !== "saved") return;
    this.#enter("");
    this.#setEditing(false);
  }
}
