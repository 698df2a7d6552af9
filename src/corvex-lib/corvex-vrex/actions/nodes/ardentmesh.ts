import * as v from "valibot";
import { type Infer, lenientArray, oneOf } from "../../../../runtime/schema";
import { type ActionsOf, read, write } from "../../family";

export const TopologyNode = v.object({
  deviceUUID: v.string(),
  /** Absent for the parent node */
  parentNodeUUID: v.optional(v.string()),
});
export type TopologyNode = Infer<typeof TopologyNode>;

export const NetworkTopology = v.object({
  configurationMode: oneOf<"Automatic" | "Custom">(),
  networkNodes: v.array(TopologyNode),
});
export type NetworkTopology = Infer<typeof NetworkTopology>;

/** The answer's values besides "Success" and "Failed" mean that the change is still in progress. */
export const TopologyConfigurationStatus = v.object({
  topologyConfigurationStatus: oneOf<"Success" | "Failed" | "InProgress">(),
  /** Seconds; 0 when the router has given up */
  configurationTimeRemaining: v.optional(v.number()),
});
export type TopologyConfigurationStatus = Infer<typeof TopologyConfigurationStatus>;

export const actions = {
  "/nodes/ardentmesh/GetNetworkTopologyInfo": read(NetworkTopology),
  "/nodes/ardentmesh/GetNetworkTopologyNeighbors": read({
    networkNodes: lenientArray(v.object({ deviceUUID: v.string() })),
  }),
  "/nodes/ardentmesh/SetNetworkTopologyConfiguration": write<NetworkTopology>(),
  "/nodes/ardentmesh/GetTopologyConfigurationStatus": read(TopologyConfigurationStatus),
};

declare module "../../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
