/*
 * Shows the page for choosing another device, with one deviceLi row for each entry of
 * pickerList(). It keeps no list of its own: every collectionSync asks for a redraw, and content()
 * then works out devices and links afresh.
 */
import { html } from "lit-html";
import { deviceCollection } from "../../../extensions/models/devicelist/deviceCollection";
import { t } from "../../../runtime/text/translate";
import { deviceLi, rowEvents } from "./deviceLi";
import { isListed, pickerList } from "./deviceLists";
import { ListPage } from "./listPage";

/** Picks the next device to control. */
export class DevicePicker extends ListPage {
  override viewName = "deviceList";
  override headerText = "Select a Device";
  override holdsPolling = true;
  override events = rowEvents(this, "vantrel_parental_controls");

  /**
   * Listens first and asks for the update second, so that the resulting sync is not missed.
   */
  override listen(): void {
    this.listenTo(deviceCollection, "collectionSync", () => this.drawSoon());
    // The device list reports its own failure.
    deviceCollection.forceUpdate().catch(() => {});
  }

  override content() {
    const { devices, linked } = pickerList();
    // A listed device is here only because it is matched with one that can still be added, so its
    // row is disabled.
    const rows = this.rows(
      devices,
      (device) => deviceLi(device, { isLinked: linked.has(device), isDisabled: isListed(device) }),
      (device) => linked.has(device),
    );
    return html`
      ${this.largeTitle()}
      ${devices.length > 0 ? html`<ul class="card">${rows}</ul>` : html`<p class="card empty">${t("There is no other device to add.")}</p>`}
      ${this.helpLink()}
    `;
  }
}
