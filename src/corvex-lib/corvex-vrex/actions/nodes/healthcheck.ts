import * as v from "valibot";
import { lenientArray } from "../../../../runtime/schema";
import { type ActionsOf, read } from "../../family";

export const actions = {
  /** "SpeedTest" and "SpeedTestSamKnows" choose how the speed check is done. */
  "/nodes/healthcheck/GetSupportedHealthCheckModules": read({
    supportedHealthCheckModules: lenientArray(v.string()),
  }),
};

declare module "../../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
