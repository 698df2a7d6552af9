/*
 * Describes the one call that reads the wireless scheduler's settings. The schedule's schema is
 * shared with parental control, while `RadioID` is a type-only import that adds no run-time
 * dependency on the radio file.
 */
import * as v from "valibot";
import { type Infer, oneOf } from "../../../runtime/schema";
import { type ActionsOf, read } from "../family";
import { WanSchedule } from "./parentalcontrol";
import type { RadioID } from "./wirelessap";

/**
 * Only the switch is required, so the schedule and both radio lists may be undefined even when it
 * is on.
 */
export const WirelessSchedulerSettings = v.object({
  isWirelessSchedulerEnabled: v.boolean(),
  wirelessSchedule: v.optional(WanSchedule),
  configuredRadios: v.optional(v.array(oneOf<RadioID>())),
  configurableRadios: v.optional(v.array(oneOf<RadioID>())),
});
export type WirelessSchedulerSettings = Infer<typeof WirelessSchedulerSettings>;

export const actions = {
  "/wirelessscheduler/GetWirelessSchedulerSettings": read(WirelessSchedulerSettings),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
