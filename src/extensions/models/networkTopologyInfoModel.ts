/*
 * Creates two models, one that reads and writes how the nodes are connected and one that has only
 * a command to read neighbouring nodes, and shares both under the registry key `nodeTopologyInfo`.
 */
import type { NetworkTopology } from "../../corvex-lib/corvex-vrex/actions/nodes/ardentmesh";
import { create } from "../../runtime/create";
import { shareModels } from "./registry";
import { VantrelModel } from "./vantrelModel";

/** Which node is connected to which. */
class NetworkTopologyModel extends VantrelModel<NetworkTopology> {
  override readonly getCommand = "/nodes/ardentmesh/GetNetworkTopologyInfo";
  override readonly setCommand = "/nodes/ardentmesh/SetNetworkTopologyConfiguration";
  /** The arrangement that is written is always a whole one. */
  override writesUnread = true;
  override defaults = (): NetworkTopology => ({ configurationMode: "Automatic", networkNodes: [] });
}

/**
 * There are no defaults here, so `networkNodes` may be absent, before an answer as well as in one,
 * and a reader has to allow for that.
 */
class NetworkNeighborsModel extends VantrelModel<{ networkNodes?: { deviceUUID: string }[] }> {
  override readonly getCommand = "/nodes/ardentmesh/GetNetworkTopologyNeighbors";
}

export const networkTopologyModel = create(NetworkTopologyModel);
const networkNeighborsModel = create(NetworkNeighborsModel);

const group = { networkTopologyModel, networkNeighborsModel };

declare module "./registry" {
  interface SharedModels {
    nodeTopologyInfo: typeof group;
  }
}

shareModels("nodeTopologyInfo", group);
