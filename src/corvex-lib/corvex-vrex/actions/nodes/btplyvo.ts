import * as v from "valibot";
import { type ActionsOf, read, write } from "../../family";

/** About the node that the parent's radio is connected to */
export const actions = {
  "/nodes/btplyvo/BTRequestGetVersionInfo": write(),
  "/nodes/btplyvo/BTGetVersionInfoResult": read({
    isRunning: v.optional(v.boolean()),
    modelNumber: v.optional(v.string()),
    hardwareVersion: v.optional(v.string()),
  }),
};

declare module "../../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
