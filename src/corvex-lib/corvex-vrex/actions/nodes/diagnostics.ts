export interface BackhaulDevice {
  deviceUUID: string;
  ipAddress: string;
  /** Address of the node that it connects through */
  parentIPAddress: string;
  connectionType: "Wired" | "Wireless";
  speedMbps: string;
  wirelessConnectionInfo?: { radioID: string; channel: number; apRSSI: number; stationRSSI: number };
  timestamp: string;
}

declare module "../../actions" {
  interface VrexActions {
    "/nodes/diagnostics/GetBackhaulInfo": Action<Empty, { backhaulDevices: BackhaulDevice[] }>;
  }
}
