import * as v from "valibot";
import { type Infer, lenientArray, oneOf } from "../../../runtime/schema";
import { type ActionsOf, read, takes, write } from "../family";
import type { Band } from "./wirelessap";

export const DeviceProperty = v.object({ name: v.string(), value: v.string() });
export type DeviceProperty = Infer<typeof DeviceProperty>;

export const DeviceInterface = v.object({
  macAddress: v.string(),
  interfaceType: v.optional(oneOf<"Wired" | "Wireless" | "Unknown">()),
});
export type DeviceInterface = Infer<typeof DeviceInterface>;

/** One way in which a device is connected at this moment. */
export const DeviceConnection = v.object({
  ...DeviceInterface.entries,
  /** A device that has just joined may have none yet. */
  ipAddress: v.optional(v.string()),
  ipv6Address: v.optional(v.string()),
  isGuest: v.optional(v.boolean()),
  /** The node that it is connected to */
  parentDeviceID: v.optional(v.string()),
  wireless: v.optional(v.object({ bssid: v.string(), band: oneOf<Band>() })),
});
export type DeviceConnection = Infer<typeof DeviceConnection>;

/** One device as the router keeps it: a client, or a node of the mesh. */
export const DeviceEntry = v.object({
  deviceID: v.string(),
  /** Revision of the list at which this entry last changed */
  lastChangeRevision: v.optional(v.number()),
  model: v.object({
    /** What it is; also the key of its icon */
    deviceType: v.optional(v.string()),
    manufacturer: v.optional(v.string()),
    modelNumber: v.optional(v.string()),
    hardwareVersion: v.optional(v.string()),
  }),
  unit: v.object({
    serialNumber: v.optional(v.string()),
    firmwareVersion: v.optional(v.string()),
    operatingSystem: v.optional(v.string()),
  }),
  /** The router that keeps the list */
  isAuthority: v.optional(v.boolean()),
  /** Only of nodes */
  nodeType: v.optional(oneOf<"Master" | "Slave">()),
  /** Only of child nodes */
  isHomeKitSupported: v.optional(v.boolean()),
  /** The name that the device gives itself */
  friendlyName: v.optional(v.string()),
  /** The first is its main address. */
  knownInterfaces: lenientArray(DeviceInterface),
  /** Empty while the device is offline */
  connections: lenientArray(DeviceConnection),
  /** What users and the app noted: `userDeviceName`, `userDeviceIcon`, `userDeviceLocation` and others */
  properties: lenientArray(DeviceProperty),
  maxAllowedProperties: v.optional(v.number()),
});
export type DeviceEntry = Infer<typeof DeviceEntry>;

export interface GetDevicesRequest {
  /** Only what changed after this revision; everything without it */
  sinceRevision?: number;
}

export const GetDevicesOutput = v.object({
  revision: v.optional(v.number()),
  devices: lenientArray(DeviceEntry),
  /** Devices removed since the asked revision */
  deletedDeviceIDs: v.optional(v.array(v.string())),
});
export type GetDevicesOutput = Infer<typeof GetDevicesOutput>;

export interface SetDevicePropertiesRequest {
  deviceID: string;
  propertiesToModify?: DeviceProperty[];
  propertiesToRemove?: string[];
}

/** What the app relies on of a device that it showed in its last run */
const ShownDevice = v.object({
  ...v.pick(DeviceEntry, ["deviceID", "model", "unit", "knownInterfaces", "connections", "properties"])
    .entries,
  deviceName: v.string(),
  deviceIcon: v.string(),
  friendlyName: v.string(),
  knownMACAddresses: v.array(v.string()),
});

export const actions = {
  /** Only a cache key, never sent: the list as it was shown last */
  "/devicelist/allDevices": read(lenientArray(ShownDevice)),
  "/devicelist/GetDevices": takes<GetDevicesRequest>().gives(GetDevicesOutput),
  "/devicelist/SetDeviceProperties": write<SetDevicePropertiesRequest>(),
  /** Without ids every offline device goes; devices that are online always stay. */
  "/devicelist/DeleteOfflineDevices": takes<{ deviceIDs?: string[] }>().gives({
    deletedDeviceIDs: v.optional(v.array(v.string())),
  }),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<Omit<typeof actions, "/devicelist/allDevices">> {}
}
