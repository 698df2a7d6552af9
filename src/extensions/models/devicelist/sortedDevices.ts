import type { DeviceModel } from "./deviceModel";

/** Which devices a group holds. Those without a node type are what people call devices. */
const groups = {
  authority: ({ isAuthority }: Facts) => isAuthority,
  online: ({ isOnline, isGuest, isAuthority, isNode }: Facts) =>
    isOnline && !isGuest && !isAuthority && !isNode,
  allOnline: ({ isOnline, isAuthority, isNode }: Facts) => isOnline && !isAuthority && !isNode,
  guest: ({ isOnline, isGuest }: Facts) => isOnline && isGuest,
  offline: ({ isOnline, isGuest, isNode }: Facts) => !isOnline && !isGuest && !isNode,
  allOffline: ({ isOnline, isNode }: Facts) => !isOnline && !isNode,
  allDevices: ({ isAuthority, isNode }: Facts) => !isAuthority && !isNode,
  allNonGuestDevices: ({ isAuthority, isGuest, isNode }: Facts) => !isAuthority && !isGuest && !isNode,
};

interface Facts {
  isAuthority: boolean;
  isOnline: boolean;
  isGuest: boolean;
  isNode: boolean;
}

export type SortedDevices = Record<keyof typeof groups, DeviceModel[]>;

/** The devices by what screens show together, each group in the order of the list */
export function sortDevices(devices: Iterable<DeviceModel>): SortedDevices {
  const names = Object.keys(groups) as (keyof typeof groups)[];
  const sorted = Object.fromEntries(names.map((name) => [name, []])) as unknown as SortedDevices;
  for (const device of devices) {
    const { isAuthority, isOnline, isGuest, nodeType } = device.attributes;
    const facts = { isAuthority, isOnline, isGuest, isNode: nodeType !== "" };
    for (const name of names) if (groups[name](facts)) sorted[name].push(device);
  }
  return sorted;
}
