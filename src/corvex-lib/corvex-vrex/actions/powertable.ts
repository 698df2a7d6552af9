import * as v from "valibot";
import { type Infer, lenientArray } from "../../../runtime/schema";
import { type ActionsOf, read, write } from "../family";

export const PowerTableSettings = v.object({
  isPowerTableSelectable: v.boolean(),
  /** Of a router whose region can be chosen */
  country: v.optional(v.string()),
  supportedCountries: lenientArray(v.string()),
});
export type PowerTableSettings = Infer<typeof PowerTableSettings>;

export const actions = {
  "/powertable/GetPowerTableSettings": read(PowerTableSettings),
  /** Puts every radio back to automatic channel and width. */
  "/powertable/SetPowerTableSettings": write<{ country: string }>(),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
