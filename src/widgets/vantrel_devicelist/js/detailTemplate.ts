import chevronRight from "icon:chevron_right";
import node from "icon:hub";
import offline from "icon:signal_wifi_off";
import { html, nothing } from "lit-html";
import { isArdentMesh } from "../../../corvex-lib/corvex-util/nodes";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import type { DhcpReservation } from "../../../corvex-lib/corvex-vrex/actions/router";
import { devicelist } from "../../../extensions/models/devicelist";
import type {
  DeviceAttributes,
  DeviceModel,
  ShownConnection,
} from "../../../extensions/models/devicelist/deviceModel";
import { parentalControlSettings } from "../../../extensions/models/parentalControls/settings";
import { hasPriority, qosSettingsModel } from "../../../extensions/models/qos";
import { fact } from "../../../partials/fact";
import { icon } from "../../../partials/icon";
import { t } from "../../../runtime/text/translate";
import { bandOf, connectionIcon, wifiLine } from "../../../shared/listDevice";
import { isFull } from "../../../shared/parentalControls/rule";

const mloDescription = "vantrel_router_admin/mloDescription";

/** Whether the device is online, and by which way */
export function presence(device: DeviceAttributes) {
  const { isOnline, isNodesRouter, parentName, preferredConnection } = device;
  if (!isOnline) return html`<div class="card"><div class="row">${icon(offline)} ${t("Offline")}</div></div>`;
  const { wireless } = preferredConnection ?? {};
  return html`
    <div class="card">
      <div class="row">
        ${connectionIcon(device)}
        <span class="text">${wireless ? wifiLine(device, bandOf(preferredConnection)) : t("Connected via Ethernet")}</span>
      </div>
      ${
        wireless?.isMLOCapable
          ? html`
              <button class="row navigate" data-view=${mloDescription}>
                <span class="text">${t("MLO capable")}</span> ${icon(chevronRight, { directed: true })}
              </button>
            `
          : nothing
      }
      ${
        isNodesRouter
          ? html`<div class="row">${icon(node)} <span class="text"><bdi>${parentName ?? "---"}</bdi></span></div>`
          : nothing
      }
    </div>
  `;
}

/** What other screens have set for this device. The whole list of rules may be full. */
export function settingsRows({ deviceID, isParentalControlled }: DeviceAttributes) {
  const isPrioritized =
    qosSettingsModel.get("isQoSEnabled") &&
    devicelist.deviceCollection.get(deviceID)?.get("isPrioritized") === true;
  const isArdent = isArdentMesh(vrex.cache.deviceInfo?.modelNumber);
  const rows = [
    hasPriority() ? settingRow("priority", t("Priority By Device"), isPrioritized) : nothing,
    settingRow(
      "parentalControls",
      isArdent ? t("Kinwell") : t("Parental Controls"),
      isParentalControlled && parentalControlSettings.get("isParentalControlEnabled"),
      !isParentalControlled && isFull(),
    ),
  ];
  return html`<div class="card">${rows}</div>`;
}

const settingRow = (name: string, title: string, isOn: boolean, isDisabled = false) => html`
  <button class="row ${name}" ?disabled=${isDisabled}>
    <span class="text">${title}</span>
    <span class="value">${isOn ? t("On") : t("Off")}</span>
    ${icon(chevronRight, { directed: true })}
  </button>
`;

/** The address that the router keeps for one of the device's connections, as it is known now */
export function reservationOf(model: DeviceModel, index: number): DhcpReservation | undefined {
  const connection = model.getDevice()?.connections[index] ?? model.get("connections")[index];
  return connection?.dhcpReservation;
}

export function connections(model: DeviceModel) {
  const { connections: all, macAddress, isGuest } = model.attributes;
  if (all.length === 0)
    return macAddress ? html`<div class="card">${fact(t("MAC Address"), macAddress)}</div>` : nothing;
  return all.map((connection, index) => {
    const reservation = isGuest ? undefined : reservationOf(model, index);
    const { ipAddress, ipv6Address, wireless } = connection;
    return html`
      <h2 class="sectionTitle">${wireless ? t("Wi-Fi") : t("Wired")}</h2>
      <div class="card">
        ${fact(t("IP Address"), reservation?.ipAddress ?? ipAddress, isGuest ? nothing : reservationControl(connection, reservation))}
        ${fact(t("MAC Address"), connection.macAddress)}
        ${ipv6Address ? fact(t("IPv6 Address"), ipv6Address) : nothing}
      </div>
    `;
  });
}

function reservationControl({ index, ipAddress }: ShownConnection, reservation: DhcpReservation | undefined) {
  const link = (name: string, title: string) =>
    html`<button class="link ${name}" data-index=${index}>${title}</button>`;
  if (!reservation) return ipAddress ? link("reserve", t("Reserve DHCP")) : nothing;
  if (reservation.ipAddress === ipAddress) return link("reserved", t("Reserved IP"));
  return html`
    <p class="pending">
      ${t("You have reserved this address but it may take some time for your device to switch to it.")}
    </p>
    ${link("undo", t("Undo"))}
  `;
}

/** What the device tells of itself */
export function deviceDetails({ model, unit }: DeviceAttributes) {
  const facts = [
    [t("Manufacturer"), model.manufacturer],
    [t("Model"), model.modelNumber],
    [t("Operating System"), unit.operatingSystem],
  ].filter(([, value]) => value);
  if (facts.length === 0) return nothing;
  return html`
    <h2 class="sectionTitle">${t("Device Details")}</h2>
    <div class="card">${facts.map(([label = "", value]) => fact(label, value))}</div>
  `;
}
