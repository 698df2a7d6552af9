import { devicelist } from "../../../extensions/models/devicelist";
import type { DeviceModel } from "../../../extensions/models/devicelist/deviceModel";
import { hasFlag, isKeptInList } from "../../../shared/parentalControls/properties";
import { getRuleModel } from "../../../shared/parentalControls/rule";
import { sortStringsAsc } from "../../../shared/sharedFunctions/values";
import { isBlockedNow, schedulerEventOf } from "./status";

export interface DeviceList {
  devices: DeviceModel[];
  /** Devices that may be the same as the next one in the list, on another interface */
  linked: Set<DeviceModel>;
}

/** A rule covers the device, the user has put it into the list, or its schedules are switched off. */
export const isListed = (device: DeviceModel): boolean =>
  device.get("isParentalControlled") || isKeptInList(device) || hasFlag(device, "disabledManually");

export const getPCDevices = (): DeviceModel[] => devicelist.deviceCollection.filter(isListed);

const nameOf = ({ attributes }: DeviceModel): string =>
  (attributes.deviceName || attributes.friendlyName || "").toLowerCase();

/** Orders namesakes: paused ones first, then by their next pause. */
function hoursToPause(device: DeviceModel): number {
  const rule = getRuleModel(device);
  return isBlockedNow(rule) ? 0 : (schedulerEventOf(rule)?.startBlock?.hourOffset ?? Number.MAX_VALUE);
}

/** Sorted by name, with the interfaces of one device together at the place of the first. */
export function listOf(members: readonly DeviceModel[]): DeviceList {
  const sorted = [...members].sort(
    (a, b) => sortStringsAsc(nameOf(a), nameOf(b)) || hoursToPause(a) - hoursToPause(b),
  );
  const placed = new Set<DeviceModel>();
  const linked = new Set<DeviceModel>();
  for (const device of sorted) {
    if (placed.has(device)) continue;
    const matches = device.get("matchedDeviceIDs");
    const others =
      matches.length > 0 ? sorted.filter((other) => matches.includes(other.get("deviceID"))) : [];
    const group = [device, ...others];
    for (const member of group) placed.add(member);
    for (const member of group.slice(0, -1)) linked.add(member);
  }
  return { devices: [...placed], linked };
}

/** The devices that can still be added. A guest or a listed device shows only as another interface of one of them. */
export function pickerList(): DeviceList {
  const { allDevices } = devicelist.sortedDevices;
  const unlisted = new Set(allDevices.filter((device) => !isListed(device)).map(({ id }) => id));
  return listOf(
    allDevices.filter(({ id, attributes: { matchedDeviceIDs, isGuest } }) =>
      matchedDeviceIDs.length > 0
        ? [id, ...matchedDeviceIDs].some((member) => unlisted.has(member))
        : unlisted.has(id) && !isGuest,
    ),
  );
}
