import * as v from "valibot";
import { type Infer, lenientArray, oneOf } from "../../../../runtime/schema";
import { type ActionsOf, read } from "../../family";

export const BackhaulDevice = v.object({
  deviceUUID: v.string(),
  ipAddress: v.string(),
  /** Address of the node that it connects through */
  parentIPAddress: v.string(),
  connectionType: v.optional(oneOf<"Wired" | "Wireless">()),
  speedMbps: v.optional(v.union([v.string(), v.number()])),
  wirelessConnectionInfo: v.optional(
    v.object({
      stationRSSI: v.optional(v.number()),
      isMultiLinkOperation: v.optional(v.boolean()),
    }),
  ),
  timestamp: v.optional(v.string()),
});
export type BackhaulDevice = Infer<typeof BackhaulDevice>;

export const actions = {
  "/nodes/diagnostics/UploadSysinfoData": read({ uploadRequestUUID: v.optional(v.string()) }),
  "/nodes/diagnostics/GetBackhaulInfo": read({ backhaulDevices: lenientArray(BackhaulDevice) }),
};

declare module "../../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
