import type { NetworkConnection } from "../networkconnections";

export interface NodeConnections {
  /** The node */
  deviceID: string;
  connections: NetworkConnection[];
}

declare module "../../actions" {
  interface VrexActions {
    "/nodes/networkconnections/GetNodesWirelessNetworkConnections": Action<
      Empty,
      { nodeWirelessConnections: NodeConnections[] }
    >;
  }
}
