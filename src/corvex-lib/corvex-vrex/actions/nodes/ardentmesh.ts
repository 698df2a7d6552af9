export interface TopologyNode {
  deviceUUID: string;
  /** Absent for the parent node */
  parentNodeUUID?: string;
}

export interface NetworkTopology {
  configurationMode: "Automatic" | "Custom";
  networkNodes: TopologyNode[];
}

/** The answer's values besides "Success" and "Failed" mean that the change is still in progress. */
export interface TopologyConfigurationStatus {
  topologyConfigurationStatus: "Success" | "Failed" | "InProgress";
  /** Seconds; 0 when the router has given up */
  configurationTimeRemaining: number;
}

declare module "../../actions" {
  interface VrexActions {
    "/nodes/ardentmesh/GetNetworkTopologyInfo": Action<Empty, NetworkTopology>;
    "/nodes/ardentmesh/GetNetworkTopologyNeighbors": Action<
      Empty,
      { networkNodes: { deviceUUID: string }[] }
    >;
    "/nodes/ardentmesh/SetNetworkTopologyConfiguration": Action<NetworkTopology, Empty>;
    "/nodes/ardentmesh/GetTopologyConfigurationStatus": Action<Empty, TopologyConfigurationStatus>;
  }
}
