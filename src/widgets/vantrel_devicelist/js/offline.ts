/*
 * Shows the offline devices, own ones and guests under separate titles, and clears some or all of
 * them. In edit mode a tap puts a device's id into a set instead of opening the device. Saving
 * turns that set into a list of ids, or into undefined when everything is to go, and hands it to
 * the device collection. Ids that have gone are then removed from the local collection as well,
 * whether the write itself or a later read showed it.
 */
import { html, nothing } from "lit-html";
import { deviceManager } from "../../../corvex-lib/device-manager";
import { devicelist } from "../../../extensions/models/devicelist";
import type { DeviceModel } from "../../../extensions/models/devicelist/deviceModel";
import { checkedWrite, failedWriteMessage } from "../../../extensions/saving/checkedWrite";
import { t } from "../../../runtime/text/translate";
import { LongListPage } from "../../../shared/longList";
import { keepSetAside } from "../../../shared/parentalControls/rule";
import { choiceRow } from "./deviceRow";

const { deviceCollection } = devicelist;

/** Devices that were here before. Those that will not come again can be removed. */
export class OfflineDevices extends LongListPage {
  override viewName = "offline";
  override holdsPolling = true;
  override headerText = "Offline Devices";
  override shouldReinitialize = "forward" as const;
  /**
   * Replaced by a new set at each change and not altered in place: save compares the object itself
   * to learn whether the user has begun another selection.
   */
  #selected: ReadonlySet<string> = new Set();
  #isClearing = false;

  override events = {
    "tap .edit": () => this.showHeaderButtons(true),
    "tap .cancel": () => this.finishEdit(),
    "tap .clear": () => this.save(),
    "tap .device": (_: Event, { dataset }: HTMLElement) => {
      if (this.isEditing) this.select(dataset["id"] ?? "");
      else this.navigate("vantrel_devicelist/detail", { model: deviceCollection.get(dataset["id"]) });
    },
  };

  get #devices(): readonly DeviceModel[] {
    return devicelist.sortedDevices.allOffline;
  }

  /** What to clear, unless it is all. A selected device may be back online by now. */
  get #selectedPart(): string[] | undefined {
    // Going through the offline devices drops ids that have left the list. With a, b and c offline
    // and a and x selected, this gives a alone.
    const selected = this.#devices.map(({ id = "" }) => id).filter((id) => this.#selected.has(id));
    // Of three offline devices, one or two selected give a list, while none or three give
    // undefined, which means all.
    return selected.length > 0 && selected.length < this.#devices.length ? selected : undefined;
  }

  override beforeRender(): void {
    this.#selected = new Set();
  }

  /** After a long absence the screen is not built anew, which would lose the selection. */
  override onResume(): void {}

  override headerStart() {
    return this.isEditing
      ? html`<button class="cancel" ?disabled=${this.#isClearing}>${t("Cancel")}</button>`
      : undefined;
  }

  override headerAction() {
    if (!this.isEditing) {
      return html`<button class="edit" ?disabled=${this.#devices.length === 0}>${t("Edit")}</button>`;
    }
    return html`
      <button class="clear" ?disabled=${this.#isClearing}>
        ${this.#selectedPart ? t("Clear") : t("Clear All")}
      </button>
    `;
  }

  override content() {
    const own = this.#devices.filter((device) => !device.get("isGuest"));
    const guests = this.sandbox.connectivity.isNodesRouter
      ? []
      : this.#devices.filter((device) => device.get("isGuest"));
    return html`
      ${this.#section(t("Offline Devices"), own)}
      ${guests.length === 0 ? nothing : this.#section(t("Offline Guest Devices"), guests)}
    `;
  }

  override listen(): void {
    this.listenTo(deviceCollection, "collectionSync", () => this.drawSoon());
  }

  /** A second time takes the device out again. */
  select(deviceID: string): void {
    const selected = new Set(this.#selected);
    // The delete returns false for an id that was not in the set, and then the id is added.
    if (!selected.delete(deviceID)) selected.add(deviceID);
    this.#selected = selected;
    this.update();
  }

  finishEdit(): void {
    this.#selected = new Set();
    this.showHeaderButtons(false);
  }

  async save(): Promise<void> {
    const selected = this.#selectedPart;
    // Clearing a part starts at once. Clearing all asks first, and a no leaves before anything has
    // changed.
    if (!selected && !(await this.#isSure())) return;
    this.#isClearing = true;
    this.hideFailMsg();
    this.update();
    // Fixed before the write, because the offline list may change while it runs and the result has
    // to be measured against what was asked for.
    const chosen = selected ?? this.#devices.map(({ id = "" }) => id);
    const selection = this.#selected;
    // With three chosen and two reported gone, the devices are read again to find out about the
    // third. A failure of that extra read is swallowed, so it does not turn the clear into a
    // failed one.
    const save = async () => {
      const gone = await deviceCollection.clear(selected);
      this.#clearCollection(gone);
      // Another phone may have removed the others already.
      if (gone.length < chosen.length) await readBack().catch(() => {});
    };
    // An id that the device manager no longer knows counts as gone. One such id is enough for
    // true, even if others of the chosen are still there.
    const readBack = async () => {
      await deviceManager.getDevices(true);
      const gone = chosen.filter((id) => !deviceManager.getDeviceByID(id));
      this.#clearCollection(gone);
      return gone.length > 0;
    };
    try {
      await checkedWrite({ save, readBack });
      // The user may be back, and choosing others by now.
      if (this.#selected === selection) this.finishEdit();
    } catch (failure) {
      // Edit mode and the selection stay as they are, so the same choice can be tried again.
      this.showFailMsg(failedWriteMessage(failure));
    }
    this.#isClearing = false;
    this.update();
  }

  #isSure(): Promise<boolean> {
    return this.sandbox.dialog.alert({
      message: t(
        "Are you sure you want to clear all devices? These devices will reappear in the list if reconnected to your Wi-Fi network.",
      ),
      buttonLabels: { cancel: t("Cancel"), confirm: t("Clear All") },
    });
  }

  /**
   * May run twice for the same ids, from save and from its read. The second time the lookup finds
   * no device and nothing is set aside. The lookup has to come before the removal, and
   * sortedDevices is assigned once, after the last one.
   */
  #clearCollection(deviceIDs: readonly string[]): void {
    for (const id of deviceIDs) {
      const device = deviceCollection.get(id);
      if (device) keepSetAside(device);
      deviceCollection.remove(id);
    }
    devicelist.sortedDevices = deviceCollection;
  }

  #section(title: string, devices: readonly DeviceModel[]) {
    // The mark is empty outside edit mode, so a row there is neither on nor off.
    const choice = ({ id = "" }: DeviceModel) =>
      this.isEditing ? (this.#selected.has(id) ? "on" : "off") : "";
    return html`
      <h2 class="sectionTitle">${title} (${devices.length})</h2>
      ${
        devices.length === 0
          ? html`<p class="card empty">${t("No device is offline.")}</p>`
          : html`
              <div class="card">
                <ul class="choices ${this.isEditing ? "editing" : ""}">${this.rows(devices, choiceRow, choice)}</ul>
              </div>
            `
      }
    `;
  }
}
