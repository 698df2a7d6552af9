import * as v from "valibot";
import { type Infer, lenientArray, oneOf } from "../../runtime/schema";

/** ISO 8601, or milliseconds. Not a union, which is slow to check for the thousands of events of a week. */
const Instant = v.custom<string | number>((value) => typeof value === "string" || Number.isFinite(value));

/** `timeInstant`: pairs of start and end, in minutes from Sunday 00:00 on the router's clock */
const MotionSchedule = v.object({ timeInstant: v.array(v.number()), active: v.boolean() });
export type MotionSchedule = Infer<typeof MotionSchedule>;

export type StopReason = "topoChanged" | "addBots" | "removeBots" | "disabled";

/** Every field is optional, because a push may carry only what has changed. */
export const MotionEngineConfig = v.object({
  id: v.optional(v.string()),
  /** The user wants sensing on. */
  run: v.optional(v.boolean()),
  running: v.optional(v.boolean()),
  online: v.optional(v.boolean()),
  reason: v.nullish(v.object({ code: v.optional(oneOf<StopReason>()) })),
  overallSensitivity: v.optional(v.number()),
  /** Alerts are on now. */
  notification: v.optional(v.boolean()),
  /** The minute of the week at which `notification` changes next; negative for never */
  until: v.optional(v.number()),
  manualSchedule: v.optional(v.object({ alert: v.boolean() })),
  schedules: v.optional(v.array(MotionSchedule)),
  /** Least seconds between two alerts */
  notificationInterval: v.optional(v.number()),
  updated: v.optional(Instant),
});
export type MotionEngineConfig = Infer<typeof MotionEngineConfig>;

/** The fields that screens write */
export type ConfigChange = Pick<
  MotionEngineConfig,
  "overallSensitivity" | "manualSchedule" | "schedules" | "notificationInterval"
>;

export const ListedEngine = v.object({ id: v.string(), engineconfig: v.optional(MotionEngineConfig) });

/** `d`: 1 for motion, 0 for none, negative for an abnormal reading. `s`: the intensity, 0 to 100. */
const reading = { d: v.number(), s: v.optional(v.number()) };
const MotionLocationSample = v.object({ ...reading, d_id: v.string() });

export const MotionRealtimeSample = v.object({
  ...reading,
  l: v.optional(lenientArray(MotionLocationSample)),
});
export type MotionRealtimeSample = Infer<typeof MotionRealtimeSample>;

/** `activityLevels`: location id ("" for the whole home), start, seconds */
export const MotionHistoryFeed = v.object({
  activityLevels: lenientArray(v.tuple([v.string(), Instant, v.number()])),
});
export type MotionHistoryFeed = Infer<typeof MotionHistoryFeed>;

/** `summaries`: one entry for each day with motion, which begins with its date */
export const MotionMonthlySummary = v.object({
  summaries: lenientArray(v.looseTuple([Instant])),
});
export type MotionMonthlySummary = Infer<typeof MotionMonthlySummary>;
