import { vrex } from "../../corvex-lib/corvex-vrex";
import { type Device, type DeviceData, deviceManager } from "../../corvex-lib/device-manager";
import { heldEngine } from "./engine";

// Motion devices are all mesh nodes, and the client devices that the user has added.

/** A copy of a device's record. Nodes have `isWired` and `hasWirelessBots`, client devices `compatible`. */
export type OrganizedDevice = DeviceData & {
  id: string;
  isWired?: boolean;
  hasWirelessBots?: boolean;
  compatible?: boolean;
};

/** The router can tell at which device something moves. */
export const isLocalizedSupport = (): boolean => vrex.isServiceSupported("/motionsensing/MotionSensing2");

/** The motion service's name for a device */
export const locationIDFromUUID = (deviceID: string | undefined): string | null =>
  deviceID && deviceID.length >= 12 ? `0x0002${deviceID.slice(-12)}` : null;

export function deviceWithLocalizedId(locationID: string | undefined): Device | undefined {
  const ending = locationID?.slice(-12).toLowerCase();
  return ending
    ? deviceManager.devices.find(({ deviceID }) => deviceID.toLowerCase().endsWith(ending))
    : undefined;
}

/** By character codes, not by language: the order decides the colours, which must be the same on every phone. */
export const byName = (one: Device, other: Device): number =>
  one.deviceName < other.deviceName ? -1 : Number(one.deviceName > other.deviceName);

const known = (ids: readonly string[]): Device[] =>
  ids.flatMap((id) => deviceManager.getDeviceByID(id) ?? []);

export const motionDevices = (): Device[] =>
  [...deviceManager.nodes.getAll(), ...known(heldEngine()?.attributes.botIDs ?? [])].sort(byName);

/** Those of the devices found by a search that the device list knows and that do not sense yet */
export function addableDevices(foundIDs: readonly string[]): Device[] {
  const active = heldEngine()?.attributes.botIDs ?? [];
  return known(foundIDs.map((id) => id.toLowerCase()).filter((id) => !active.includes(id))).sort(byName);
}

export const motionDeviceIDs = (): string[] => motionDevices().map(({ deviceID }) => deviceID);
export const motionLocationIDs = (): (string | null)[] => motionDeviceIDs().map(locationIDFromUUID);

/** Empty without an engine; undefined while the engine's list has not been read. */
function compatibleDeviceIDs(): string[] | undefined {
  const engine = heldEngine();
  return engine ? engine.attributes.compatibleDeviceIDs : [];
}

/** The first read of the device list has no backhaul yet: the node's own connection tells then. */
export const wiredNodes = (): Device[] =>
  deviceManager.nodes
    .getSlaves()
    .filter(
      ({ backhaulInfo, preferredConnection }) =>
        (backhaulInfo?.connectionType ?? preferredConnection?.interfaceType) === "Wired",
    );

export const isWiredDevice = (device: Device | undefined): boolean =>
  wiredNodes().some(({ deviceID }) => deviceID === device?.deviceID);

export const isDeviceOffline = (device: Device | undefined): boolean =>
  device !== undefined && !device.isOnline;

/** A client device that is connected to a node which cannot sense motion */
export function isIncompatibleDevice(device: Device | undefined): boolean {
  const parent = device?.preferredConnection?.parentDeviceID;
  if (!parent || device.nodeType) return false;
  return compatibleDeviceIDs()?.includes(parent) === false;
}

/** Older routers do not tell to which node a device is connected. */
const areParentsKnown = (): boolean =>
  deviceManager.devices.some(({ preferredConnection }) => preferredConnection?.parentDeviceID);

/** A node with a cable senses only through the motion devices on its Wi-Fi. Where these are unknown it has some. */
export const doesWiredDeviceHaveCompatibleBots = (
  wiredDevice: Device,
  botDevices = motionDevices(),
): boolean =>
  !areParentsKnown() ||
  botDevices.some(
    ({ deviceID, preferredConnection }) =>
      deviceID !== wiredDevice.deviceID &&
      preferredConnection?.parentDeviceID === wiredDevice.deviceID &&
      preferredConnection.interfaceType === "Wireless",
  );

/** Whether a motion device can sense right now. */
export function isCompatibleDevice(device: Device | undefined): boolean {
  if (!device) return true;
  if (isIncompatibleDevice(device) || isDeviceOffline(device)) return false;
  return !isWiredDevice(device) || doesWiredDeviceHaveCompatibleBots(device);
}

export const getOfflineOrIncompatibleDevices = (): string[] =>
  motionDevices()
    .filter((device) => !isCompatibleDevice(device))
    .map(({ deviceID }) => deviceID);

/** A node with a cable and no motion device on its Wi-Fi, so that it does not sense */
export const isWiredAlone = ({ isWired, hasWirelessBots }: OrganizedDevice): boolean =>
  isWired === true && hasWirelessBots === false;

/**
 * The nodes by name, then the client devices by name. Without a compatible list no device is called incompatible.
 * With `skipWirelessBotCheck` both keep the order of the ids, and the nodes have no `hasWirelessBots`.
 */
export function getOrganizedBotList({
  deviceIDs = motionDeviceIDs(),
  compatibleDeviceIDs: compatibleIDs = compatibleDeviceIDs(),
  skipWirelessBotCheck = false,
} = {}) {
  const all = skipWirelessBotCheck ? known(deviceIDs) : known(deviceIDs).sort(byName);
  const nodes = all
    .filter(({ nodeType }) => nodeType)
    .map((node) => {
      const isWired = isWiredDevice(node);
      const record = { ...node.data, id: node.deviceID, isWired };
      if (skipWirelessBotCheck) return record;
      return { ...record, hasWirelessBots: isWired && doesWiredDeviceHaveCompatibleBots(node, all) };
    });
  const clients = all
    .filter(({ nodeType }) => !nodeType)
    .map(({ data, deviceID, preferredConnection }) => {
      const compatible = compatibleIDs?.includes(preferredConnection?.parentDeviceID ?? "") ?? true;
      return { ...data, id: deviceID, compatible };
    });
  const devices: OrganizedDevice[] = [...nodes, ...clients];
  const available = devices.filter(
    (device) => device.isOnline && device.compatible !== false && !isWiredAlone(device),
  );
  return { availableDevicesCount: available.length, devices };
}
