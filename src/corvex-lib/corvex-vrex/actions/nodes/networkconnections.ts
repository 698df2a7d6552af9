import * as v from "valibot";
import { type Infer, lenientArray } from "../../../../runtime/schema";
import { type ActionsOf, read } from "../../family";
import { NetworkConnection } from "../networkconnections";

export const NodeConnections = v.object({
  /** The node */
  deviceID: v.string(),
  connections: lenientArray(NetworkConnection),
});
export type NodeConnections = Infer<typeof NodeConnections>;

export const actions = {
  "/nodes/networkconnections/GetNodesWirelessNetworkConnections": read({
    nodeWirelessConnections: lenientArray(NodeConnections),
  }),
};

declare module "../../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
