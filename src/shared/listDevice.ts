import chevronRight from "icon:chevron_right";
import familyRestroom from "icon:family_restroom";
import priorityHigh from "icon:keyboard_double_arrow_up";
import weak from "icon:network_wifi_1_bar";
import fair from "icon:network_wifi_2_bar";
import good from "icon:network_wifi_3_bar";
import ethernet from "icon:settings_ethernet";
import excellent from "icon:signal_wifi_4_bar";
import wifi from "icon:wifi";
import { html, nothing } from "lit-html";
import type { ConnectionData } from "../corvex-lib/device-manager";
import { deviceCollection } from "../extensions/models/devicelist/deviceCollection";
import type { DeviceAttributes, DeviceModel } from "../extensions/models/devicelist/deviceModel";
import { guestNetworksCollection } from "../extensions/models/guestNetwork";
import { icon } from "../partials/icon";
import { t, text } from "../runtime/text/translate";
import { drawingOf } from "./deviceIcons";
import "./listDevice.css";

const strengths = [
  [weak, text("Weak signal")],
  [fair, text("Fair signal")],
  [good, text("Good signal")],
  [excellent, text("Excellent signal")],
] as const;

/** How well the device is connected: its Wi-Fi signal, or a cable */
export function connectionIcon({
  preferredConnection,
}: {
  preferredConnection?: ConnectionData | undefined;
}) {
  const wireless = preferredConnection?.wireless;
  if (!wireless) return icon(ethernet, { label: t("Ethernet") });
  const [drawing, label] = strengths[wireless.signalStrengthIndex ?? -1] ?? [wifi, text("Wi-Fi")];
  return icon(drawing, { label: t(label) });
}

/** The network and its band, as people who know their Wi-Fi look for it */
export const wifiLine = (device: DeviceAttributes, band = device.preferredConnection?.wireless?.band) =>
  html`<bdi>${networkOf(device) ?? "---"}</bdi> (${band})`;

/** Every radio carries two networks. */
function networkOf({ isGuest, preferredConnection }: DeviceAttributes): string | undefined {
  const { band, radioSSID } = preferredConnection?.wireless ?? {};
  return isGuest ? guestNetworksCollection.find((radio) => radio.band === band)?.get("guestSSID") : radioSSID;
}

/** Some devices use two bands at once. */
export function bandOf(connection: DeviceAttributes["preferredConnection"]): string {
  const { band = "", isMLOCapable } = connection?.wireless ?? {};
  return isMLOCapable ? "6GHz, 5GHz" : band;
}

/** Where the device is connected: in a mesh the node says more than the network, which is the same everywhere. */
function connectionLine(device: DeviceAttributes) {
  const { isNodesRouter, parentName, preferredConnection } = device;
  const { wireless } = preferredConnection ?? {};
  if (!isNodesRouter) return wireless ? wifiLine(device) : t("Connected via Ethernet");
  if (!wireless) return html`<bdi>${parentName ?? "---"}</bdi> (${t("Ethernet")})`;
  return parentName
    ? html`<bdi>${parentName}</bdi> (${bandOf(preferredConnection)})`
    : html`--- (${wireless.band})`;
}

/** Of a device that shares its name with another: what tells them apart */
export function addressOfNamesake(device: DeviceModel): string | undefined {
  const { deviceName, ipAddress, macAddress } = device.attributes;
  const sharesName = deviceCollection.models.some(
    (other) => other !== device && other.get("deviceName") === deviceName,
  );
  return sharesName ? ipAddress || macAddress : undefined;
}

export type Rules = Partial<Pick<DeviceAttributes, "isParentalControlled" | "isPrioritized">>;

export const ruleMarks = ({ isParentalControlled, isPrioritized }: Rules) => html`
  ${isParentalControlled ? icon(familyRestroom, { label: t("Parental Controls") }) : nothing}
  ${isPrioritized ? icon(priorityHigh, { label: t("Priority") }) : nothing}
`;

interface RowExtras {
  /** Stands over the device's picture. */
  badge?: unknown;
  /** Follow the connection line. */
  lines?: unknown;
}

/** What a row that leads to a device shows of it; the list makes it a button or a choice. */
export const listDevice = (device: DeviceAttributes, { badge, lines }: RowExtras = {}) => html`
  <span class="disc">${icon(drawingOf(device.deviceIcon))}${badge}</span>
  <span class="text">
    <span class="title" dir="auto">${device.deviceName}</span>
    ${device.isOnline ? html`<span class="subtitle">${connectionLine(device)}</span>` : nothing}
    ${lines}
  </span>
  ${ruleMarks(device)}
  ${device.isOnline ? connectionIcon(device) : nothing}
  ${icon(chevronRight, { directed: true })}
`;
