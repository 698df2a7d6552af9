import type { Band } from "./wirelessap";

export interface DeviceProperty {
  name: string;
  value: string;
}

export interface DeviceInterface {
  macAddress: string;
  interfaceType: "Wired" | "Wireless" | "Unknown";
}

/** One way in which a device is connected at this moment. */
export interface DeviceConnection extends DeviceInterface {
  ipAddress: string;
  ipv6Address?: string;
  isGuest: boolean;
  /** The node that it hangs on */
  parentDeviceID?: string;
  wireless?: { bssid: string; band: Band };
}

/** One device as the router keeps it: a client, or a node of the mesh. */
export interface DeviceEntry {
  deviceID: string;
  /** Revision of the list at which this entry last changed */
  lastChangeRevision: number;
  model: {
    /** What it is; also the key of its icon */
    deviceType: string;
    manufacturer?: string;
    modelNumber?: string;
    hardwareVersion?: string;
    description?: string;
  };
  unit: {
    serialNumber?: string;
    firmwareVersion?: string;
    firmwareDate?: string;
    operatingSystem?: string;
  };
  /** The router that keeps the list */
  isAuthority: boolean;
  /** Only of nodes */
  nodeType?: "Master" | "Slave";
  /** The name that the device gives itself */
  friendlyName?: string;
  /** The first is its main address. */
  knownInterfaces: DeviceInterface[];
  /** Empty while the device is offline */
  connections: DeviceConnection[];
  /** What users and the app noted: `userDeviceName`, `userDeviceIcon`, `userDeviceLocation` and others */
  properties: DeviceProperty[];
  maxAllowedProperties: number;
}

export interface GetDevicesRequest {
  /** Only what changed after this revision; everything without it */
  sinceRevision?: number;
}

export interface GetDevicesOutput {
  revision: number;
  devices: DeviceEntry[];
  /** Devices removed since the asked revision */
  deletedDeviceIDs?: string[];
}

export interface SetDevicePropertiesRequest {
  deviceID: string;
  propertiesToModify?: DeviceProperty[];
  propertiesToRemove?: string[];
}

declare module "../actions" {
  interface VrexActions {
    "/devicelist/GetDevices": Action<GetDevicesRequest, GetDevicesOutput>;
    "/devicelist/SetDeviceProperties": Action<SetDevicePropertiesRequest, Empty>;
    /** Without ids every offline device goes; devices that are online always stay. */
    "/devicelist/DeleteOfflineDevices": Action<{ deviceIDs?: string[] }, { deletedDeviceIDs?: string[] }>;
  }
}
