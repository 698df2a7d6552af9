export interface DeviceInfo {
  manufacturer: string;
  modelNumber: string;
  hardwareVersion: string;
  description: string;
  serialNumber: string;
  firmwareVersion: string;
  firmwareDate: string;
  /** Decides what the router can do. */
  services: string[];
}

declare module "../actions" {
  interface VrexActions {
    "/core/GetDeviceInfo": Action<Empty, DeviceInfo>;
  }
}
