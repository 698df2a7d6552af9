export type DeviceMode = "Master" | "Slave" | "Unconfigured";

declare module "../../actions" {
  interface VrexActions {
    "/nodes/smartmode/GetDeviceMode": Action<Empty, { mode: DeviceMode }>;
    /** A change of mode can take the node two minutes. */
    "/nodes/smartmode/SetDeviceMode": Action<{ mode: DeviceMode }, Empty>;
  }
}
