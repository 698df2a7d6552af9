/*
 * Lays out drives as entries in two ways: grouped by node, with the name and address looked up by
 * device ID, or one entry for each drive of a single router, with its server lines. Both go
 * through the same entry template, which also decides where the eject button sits.
 */
import { html, nothing } from "lit-html";
import { deviceCollection } from "../../extensions/models/devicelist/deviceCollection";
import { nodesCollection } from "../../extensions/models/devicelist/nodes";
import { ftpSettings, hasMediaServer, mediaSettings } from "../../extensions/models/externalStorage";
import type { StorageDevice } from "../../extensions/models/externalStorage/drives";
import { t } from "../../runtime/text/translate";
import { ejectButton, storageDeviceView } from "./storageDeviceView";
import "./storage.css";

export const serverLines = () =>
  hasMediaServer()
    ? html`
      <p class="detail">${ftpSettings.get("isEnabled") ? t("FTP: on") : t("FTP: off")}</p>
      <p class="detail">${mediaSettings.get("isEnabled") ? t("Media Server: on") : t("Media Server: off")}</p>
    `
    : nothing;

function entry(
  name: string,
  address: string | undefined,
  drives: readonly StorageDevice[],
  servers: unknown = nothing,
) {
  // A lone drive has its button beside the entry's heading. With two or more this is undefined, so
  // it equals none of them and each drive shows its own header and button.
  const only = drives.length === 1 ? drives[0] : undefined;
  // An empty address gets the fallback text as well as an undefined one.
  const ipAddress = address || t("Unable to determine ip address");
  return html`
    <section class="storageEntry">
      <div class="driveHeader">
        <h2><bdi>${name}</bdi></h2>
        ${only ? ejectButton(only, name) : nothing}
      </div>
      ${[...drives].reverse().map((drive) => storageDeviceView(drive, name, drive === only))} ${servers}
      ${
        drives.some(({ isSupported }) => isSupported)
          ? html`<p class="detail smb">${t("IP address for SMB access: {ipAddress}", { ipAddress })}</p>`
          : nothing
      }
    </section>
  `;
}

/** A node is left out until the device list knows it. */
function storageNodeView(deviceID: string, drives: readonly StorageDevice[]) {
  const device = deviceCollection.find((one) => one.get("deviceID") === deviceID)?.attributes;
  const node = nodesCollection.find((one) => one.get("deviceID") === deviceID)?.attributes;
  // Either collection is enough to show the node; the device list wins when both know it.
  const known = device ?? node;
  if (!known) return nothing;
  const property = (name: string) => device?.properties.find((one) => one.name === name)?.value;
  // An empty location counts as found for the inner choice, so the name then comes from
  // friendlyName and not from userDeviceName.
  const name =
    (property("userDeviceLocation") ?? property("userDeviceName")) ||
    device?.friendlyName ||
    known.deviceName;
  // The backhaul address comes first, then the node's own connection, then the device's first one.
  const address =
    known.backhaulInfo?.ipAddress ?? node?.connection.ipAddress ?? device?.connections[0]?.ipAddress;
  return entry(name, address, drives);
}

export function storageNodeViews(drives: readonly StorageDevice[]) {
  // The set keeps the first appearance of each ID: drives on nodes A, B, A give A, B, shown as B,
  // A.
  const nodes = [...new Set(drives.map(({ deviceID = "" }) => deviceID))].reverse();
  return nodes.map((id) =>
    storageNodeView(
      id,
      drives.filter(({ deviceID }) => deviceID === id),
    ),
  );
}

/** One entry for each drive of a single router */
export function storageViews(drives: readonly StorageDevice[]) {
  // All these entries share the address of the authority device. Without such a device it is
  // undefined, and the entry shows its fallback text.
  const address = deviceCollection.find((one) => one.get("isAuthority"))?.get("connections")[0]?.ipAddress;
  // The copy is needed because reverse works in place and the list belongs to the caller.
  return [...drives].reverse().map((drive) => entry(drive.driveDisplayName, address, [drive], serverLines()));
}
