import { html } from "lit-html";
import { devicelist } from "../../../extensions/models/devicelist";
import type { DeviceModel } from "../../../extensions/models/devicelist/deviceModel";
import { refreshDevicelist } from "../../../extensions/models/devicelist/polling";
import { icon } from "../../../partials/icon";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { t } from "../../../runtime/text/translate";
import { drawingOf } from "../../../shared/deviceIcons";
import { LongListPage } from "../../../shared/longList";
import "../../../shared/listDevice.css";

const addressOf = (device: DeviceModel) => device.get("connections")[0]?.ipAddress;

const deviceRow = (device: DeviceModel) => html`
  <button class="row device" data-address=${addressOf(device)}>
    <span class="disc">${icon(drawingOf(device.get("deviceIcon")))}</span>
    <span class="text">
      <span class="title" dir="auto">${device.get("deviceName")}</span>
      <span class="subtitle">${addressOf(device)}</span>
    </span>
  </button>
`;

/** Fills a forwarding rule with the address of a device that is online. The editor saves it. */
export class DevicePicker extends LongListPage<OptionsOf<"vantrel_port_settings/deviceListView">> {
  override viewName = "deviceListView";
  override headerText = "Select a Device";
  override restart = true;
  override holdsPolling = true;

  override events = {
    "tap .device": (_: Event, { dataset }: HTMLElement) => {
      if (!this.isOpen) return;
      this.options.model.set("internalServerIPAddress", dataset["address"]);
      this.backButtonCallback();
    },
  };

  /** The polls rest while a rule is edited, and its address must be the one that the device has now. */
  override afterOpen(): void {
    super.afterOpen();
    refreshDevicelist();
  }

  override listen(): void {
    this.listenTo(devicelist.deviceCollection, "collectionSync", () => this.drawSoon());
  }

  override content() {
    const devices = devicelist.sortedDevices.allOnline.filter(addressOf);
    if (devices.length === 0) return html`<p class="empty">${t("No devices are online.")}</p>`;
    return html`
      <h2 class="sectionTitle">${t("ONLINE DEVICES")}</h2>
      <ul class="card">${this.rows(devices, deviceRow)}</ul>
    `;
  }
}
