/*
 * Lets the user pick known devices whose addresses then join the filter's draft list. The picks
 * are kept here, apart from the draft, until Done hands them to the `model` from the options;
 * Cancel and the back key drop them. What the user does goes through `#choose`, which replaces the
 * picks, switches the editing state when needed and redraws. Each draw reads the shared device
 * list afresh and leaves out devices whose address is already on the draft.
 */
import { html, nothing } from "lit-html";
import { devicelist } from "../../../extensions/models/devicelist";
import type { DeviceModel } from "../../../extensions/models/devicelist/deviceModel";
import { announceEditing } from "../../../extensions/ui/forms/editingBar";
import { icon } from "../../../partials/icon";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { t } from "../../../runtime/text/translate";
import { drawingOf } from "../../../shared/deviceIcons";
import { LongListPage } from "../../../shared/longList";
import "../../../shared/listDevice.css";

type Choice = "on" | "off" | "disabled";

/** The filter judges who is on Wi-Fi, where a device has another address than by cable. */
function addressOf({ attributes: { connections, knownInterfaces, macAddress } }: DeviceModel): string {
  // A wireless connection comes first, then a known Wi-Fi interface, then the device's own
  // address. A laptop that is on cable now but has a known Wi-Fi interface is therefore listed
  // with its Wi-Fi address.
  const onWifi =
    connections.find(({ wireless }) => wireless) ??
    knownInterfaces.find(({ interfaceType }) => interfaceType === "Wireless");
  // Picks are compared as plain strings, so one spelling is needed.
  return (onWifi?.macAddress ?? macAddress).toUpperCase();
}

const deviceRow = (device: DeviceModel, choice?: Choice) => html`
  <button class="row tickable" role="checkbox" aria-checked=${choice === "on"} data-address=${addressOf(device)} ?disabled=${choice === "disabled"}>
    <span class="disc">${icon(drawingOf(device.get("deviceIcon")))}</span>
    <span class="text">
      <bdi class="title">${device.get("deviceName")}</bdi>
      <span class="subtitle"><bdi>${addressOf(device)}</bdi></span>
    </span>
  </button>
`;

/** Adds known devices to the filter's list. The screen before saves it. */
export class DeviceListView extends LongListPage<OptionsOf<"vantrel_mac_filtering/deviceListView">> {
  override viewName = "deviceListView";
  override headerText = "MAC Address";
  override shouldReinitialize = "forward" as const;
  override holdsPolling = true;
  /**
   * Upper-case addresses in the order of the taps. They are not device objects, so a new sync of
   * the device list does not disturb them.
   */
  #chosen: readonly string[] = [];

  override events = {
    "tap .tickable": (_: Event, { dataset }: HTMLElement) => this.#flip(dataset["address"] ?? ""),
    "tap .cancel": () => this.#choose([]),
    "tap .done": () => this.saveMacAddresses(),
  };

  override beforeRender(): void {
    this.#chosen = [];
  }

  override listen(): void {
    this.listenTo(devicelist.deviceCollection, "collectionSync", () => this.drawSoon());
  }

  override finishOpen(): void {
    // The screen can open again with its picks still held, for instance after a lost connection.
    // Closing has ended the editing state, so it is started again here.
    if (this.#chosen.length > 0) this.#edit(true);
  }

  override afterClose(): void {
    // Ends the editing state but keeps the picks for the next opening.
    if (this.#chosen.length > 0) this.#edit(false);
  }

  override headerStart(): unknown {
    return this.#chosen.length > 0 ? html`<button class="cancel">${t("Cancel")}</button>` : undefined;
  }

  override headerAction(): unknown {
    return html`<button class="save done" ?disabled=${this.#chosen.length === 0}>${t("Done")}</button>`;
  }

  override content() {
    const { model } = this.options;
    // A device without an address cannot be filtered, and one that is on the draft would only be
    // added twice.
    const devices = devicelist.sortedDevices.allDevices.filter(
      (device) => addressOf(device) !== "" && !model.isMacOnList(addressOf(device)),
    );
    const online = devices.filter((device) => device.get("isOnline"));
    const offline = devices.filter((device) => !device.get("isOnline"));
    return html`
      <h2 class="sectionTitle">${t("Online Devices")}</h2>
      ${online.length > 0 ? this.#list(online) : html`<p class="empty">${t("No devices")}</p>`}
      ${offline.length > 0 ? html`<h2 class="sectionTitle">${t("Offline Devices")}</h2> ${this.#list(offline)}` : nothing}
    `;
  }

  #list(devices: readonly DeviceModel[]): unknown {
    // The picks are not on the draft yet, so `room` does not count them. With a limit of 2 and one
    // listed address, `room` is 1: one pick makes the list full. The other rows are then disabled,
    // but the picked one stays "on" and can be tapped off again.
    const isFull = this.#chosen.length >= this.options.model.room;
    const choiceOf = (device: DeviceModel): Choice =>
      this.#chosen.includes(addressOf(device)) ? "on" : isFull ? "disabled" : "off";
    return html`<ul class="card">${this.rows(devices, deviceRow, choiceOf)}</ul>`;
  }

  #flip(address: string): void {
    // If taking the address out makes the list shorter, it was picked and this tap removes it. If
    // the length is the same, it was not picked and goes to the end.
    const others = this.#chosen.filter((each) => each !== address);
    this.#choose(others.length < this.#chosen.length ? others : [...others, address]);
  }

  #choose(addresses: readonly string[]): void {
    // The editing state changes only between no picks and some. Going from one pick to two must
    // not announce it or register the back command a second time.
    const wasEdited = this.#chosen.length > 0;
    this.#chosen = addresses;
    const isEdited = addresses.length > 0;
    if (isEdited !== wasEdited) this.#edit(isEdited);
    this.update();
  }

  /** While devices are chosen the back key cancels, and nothing redraws the screen without them. */
  #edit(isEdited: boolean): void {
    announceEditing(this, isEdited);
    if (!isEdited) this.removeBackButtonCommand("macDevicesBack");
    else
      this.addBackButtonCommand(
        "macDevicesBack",
        () => this.#choose([]),
        () => this.isOpen && this.#chosen.length > 0,
      );
  }

  saveMacAddresses(): void {
    if (this.#chosen.length === 0) return;
    // The order matters: the model takes the picks before they are emptied, and emptying them ends
    // the editing state before the screen is left.
    this.options.model.addAddresses(this.#chosen);
    this.#choose([]);
    this.backButtonCallback();
  }
}
