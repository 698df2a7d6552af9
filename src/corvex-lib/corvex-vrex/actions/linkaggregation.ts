import * as v from "valibot";
import type { Infer } from "../../../runtime/schema";
import { type ActionsOf, read, write } from "../family";

export const LinkAggregationSettings = v.object({
  isEnabled: v.boolean(),
  /** Counted from 0 */
  aggregatedPorts: v.optional(v.array(v.number())),
});
export type LinkAggregationSettings = Infer<typeof LinkAggregationSettings>;

export const actions = {
  "/linkaggregation/GetLinkAggregationSettings": read(LinkAggregationSettings),
  "/linkaggregation/SetLinkAggregationSettings": write<LinkAggregationSettings>(),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
