import * as v from "valibot";
import { type Infer, lenientArray } from "../../../../runtime/schema";
import { type ActionsOf, takes, write } from "../../family";

/** The parent's radio answers a request with an id, under which the result is asked for later. */
export const started = { requestId: v.optional(v.string()) };

/** With the service `Bluetooth2` these results are asked for without the id. */
type Latest = { requestId?: string };

export const DiscoveredNode = v.object({
  /** One of the two may stand for both. */
  address: v.optional(v.string()),
  macAddress: v.optional(v.string()),
  rssi: v.optional(v.number()),
  /** 8: it can only be a parent. Older parents say so by `modeLimit` "MasterOnly". */
  modeLimitation: v.optional(v.number()),
  modeLimit: v.optional(v.string()),
});
export type DiscoveredNode = Infer<typeof DiscoveredNode>;

export const actions = {
  /** To a new node: it answers, then drops the link. */
  "/nodes/bluetooth/BTSelfDisconnect": write<{ duration: number }>(),

  /** `duration` in seconds */
  "/nodes/bluetooth/BTRequestScanUnconfigured": takes<{ duration: number }>().gives(started),
  "/nodes/bluetooth/BTGetScanResult": takes<Latest>().gives({
    discovery: lenientArray(DiscoveredNode),
  }),
  "/nodes/bluetooth/BTRequestConnect": takes<{ macAddress: string }>().gives(started),
  /** A node that is out of reach leaves no `status`. */
  "/nodes/bluetooth/BTGetConnectResult": takes<Latest>().gives({
    status: v.optional(v.string()),
    isRunning: v.optional(v.boolean()),
  }),
  "/nodes/bluetooth/BTRequestDisconnect": takes<{ macAddress?: string }>().gives(started),
  "/nodes/bluetooth/BTGetDisconnectResult": takes<Latest>().gives({ status: v.optional(v.string()) }),
};

declare module "../../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
