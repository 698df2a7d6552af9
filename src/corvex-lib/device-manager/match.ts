import type { DeviceData } from "./describe";

/** One device that the router lists several times, once for each way in which it connects */
export interface DeviceMatch {
  deviceID: string;
  matchedDeviceIDs: string[];
}

/**
 * Finds devices that are there twice, by cable and on Wi-Fi. Two phones of one name are two phones: only a cable beside
 * a Wi-Fi connection tells that it is the same device.
 */
export function matchDevices(devices: Iterable<DeviceData>): DeviceMatch[] {
  const groups = new Map<string, DeviceData[]>();
  for (const device of devices) {
    const { friendlyName, model, nodeType, isAuthority } = device;
    if (!friendlyName || nodeType || isAuthority) continue;
    const key = `${friendlyName}\n${model.deviceType}`;
    const group = groups.get(key);
    if (group) group.push(device);
    else groups.set(key, [device]);
  }
  return [...groups.values()].filter(isOneDevice).map(([first, second]) => ({
    deviceID: first?.deviceID ?? "",
    matchedDeviceIDs: [second?.deviceID ?? ""],
  }));
}

const isOneDevice = (group: readonly DeviceData[]): boolean =>
  group.length === 2 &&
  new Set(group.map(({ knownInterfaces }) => knownInterfaces[0]?.interfaceType)).size === 2;
