import type { Band, RadioID } from "./wirelessap";

export interface NetworkConnection {
  macAddress: string;
  negotiatedMbps: number;
  /** Only of wireless clients */
  wireless?: {
    bssid: string;
    radioID: RadioID;
    band: Band;
    isGuest: boolean;
    signalDecibels: number;
    /** The device can use several bands at once. */
    isMLOCapable?: boolean;
  };
}

declare module "../actions" {
  interface VrexActions {
    /** The clients of this router alone; those of all nodes: `/nodes/networkconnections/…`. */
    "/networkconnections/GetNetworkConnections": Action<Empty, { connections: NetworkConnection[] }>;
  }
}
