import * as v from "valibot";
import { type ActionsOf, read, write } from "../family";

export const actions = {
  "/homekit/GetHomeKitSettings": read({ isEnabled: v.boolean(), isPaired: v.optional(v.boolean()) }),
  "/homekit/SetHomeKitSettings": write<{ isEnabled: boolean }>(),
  /** Empty until the router has restarted once with the feature */
  "/homekit/GetSetupPayload": read({ setupPayload: v.optional(v.string()) }),
  "/homekit/GenerateProofOfOwnershipToken": write(),
  /** Absent until it is ready */
  "/homekit/GetProofOfOwnershipToken": read({ proofOfOwnershipToken: v.optional(v.string()) }),
  "/homekit/UnpairHomeKitRouter": write(),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
