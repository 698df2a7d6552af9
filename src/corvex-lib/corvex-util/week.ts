import type { WanSchedule } from "../corvex-vrex/actions/parentalcontrol";

/** As a `WanSchedule` names them, in its order: 0 is Sunday. */
export const weekDays = [
  ...(["sunday", "monday", "tuesday", "wednesday"] as const),
  ...(["thursday", "friday", "saturday"] as const),
];
export type WeekDay = (typeof weekDays)[number];

/** Half hours */
export const daySlots = 48;
export const DAY_BLOCKED = "0".repeat(daySlots);
export const DAY_UNBLOCKED = "1".repeat(daySlots);

export const weekOf = (day: (name: WeekDay, number: number) => string): WanSchedule =>
  Object.fromEntries(weekDays.map((name, number) => [name, day(name, number)])) as Record<WeekDay, string>;

/** A week in which nothing is blocked */
export const defaultSchedule: WanSchedule = weekOf(() => DAY_UNBLOCKED);

const isWhole = (week: Partial<WanSchedule>, day: string): boolean =>
  weekDays.every((name) => week[name] === day);

export const isAlwaysAllowed = (week: Partial<WanSchedule>): boolean => isWhole(week, DAY_UNBLOCKED);

export const isBlocking = (week: Partial<WanSchedule>): boolean =>
  Object.keys(week).length > 0 && !isAlwaysAllowed(week);

/** The week blocks some of the time: neither always nor never. */
export const isSpecific = (week: Partial<WanSchedule>): boolean =>
  isBlocking(week) && !isWhole(week, DAY_BLOCKED);

/** What a rule does to its device. */
export const scheduleTypes = { blocked: 0, free: 1, specific: 2, websites: 3 } as const;
export type ScheduleType = (typeof scheduleTypes)[keyof typeof scheduleTypes];

export function scheduleTypeOf(
  week: Partial<WanSchedule>,
  blockedURLs: readonly string[] = [],
): ScheduleType {
  if (isWhole(week, DAY_BLOCKED)) return scheduleTypes.blocked;
  if (!isAlwaysAllowed(week)) return scheduleTypes.specific;
  return blockedURLs.length > 0 ? scheduleTypes.websites : scheduleTypes.free;
}
