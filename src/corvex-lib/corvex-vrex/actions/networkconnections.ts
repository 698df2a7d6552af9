import * as v from "valibot";
import { type Infer, lenientArray, oneOf } from "../../../runtime/schema";
import { type ActionsOf, read } from "../family";
import type { Band } from "./wirelessap";

export const NetworkConnection = v.object({
  macAddress: v.string(),
  negotiatedMbps: v.optional(v.number()),
  /** Only of wireless clients */
  wireless: v.optional(
    v.object({
      bssid: v.optional(v.string()),
      band: v.optional(oneOf<Band>()),
      signalDecibels: v.optional(v.number()),
      /** The device can use several bands at once. */
      isMLOCapable: v.optional(v.boolean()),
    }),
  ),
});
export type NetworkConnection = Infer<typeof NetworkConnection>;

export const actions = {
  /** The clients of this router alone; those of all nodes: `/nodes/networkconnections/…`. */
  "/networkconnections/GetNetworkConnections": read({ connections: lenientArray(NetworkConnection) }),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
