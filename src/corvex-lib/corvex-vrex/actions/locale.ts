import * as v from "valibot";
import { type Infer, lenientArray } from "../../../runtime/schema";
import { type ActionsOf, read, write } from "../family";

export const TimeZone = v.object({
  timeZoneID: v.string(),
  /** East of UTC, with daylight saving off */
  utcOffsetMinutes: v.number(),
  observesDST: v.boolean(),
  /** "(GMT-08:00) Pacific Time" */
  description: v.optional(v.string()),
});
export type TimeZone = Infer<typeof TimeZone>;

export const TimeSettings = v.object({
  timeZoneID: v.string(),
  autoAdjustForDST: v.boolean(),
  supportedTimeZones: lenientArray(TimeZone),
  currentTime: v.optional(v.string()),
});
export type TimeSettings = Infer<typeof TimeSettings>;

export const actions = {
  /** The router's wall clock and its offset: "2026-10-02T18:30:00-0700" */
  "/locale/GetLocalTime": read({ currentTime: v.string() }),
  "/locale/GetTimeSettings": read(TimeSettings),
  "/locale/SetTimeSettings": write<{ timeZoneID: string; autoAdjustForDST: boolean }>(),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
