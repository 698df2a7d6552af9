import type { WanSchedule } from "../corvex-vrex/actions/parentalcontrol";
import { daySlots, type WeekDay, weekDays, weekOf } from "./week";

/** A blocked stretch that returns on each of its days. */
export interface ScheduleRange {
  days: readonly WeekDay[];
  /** 0 to 23 */
  startHour: number;
  /** 0 or 30 */
  startMinutes: number;
  /** 24: the next midnight */
  endHour: number;
  endMinutes: number;
  /** The stretch ends on the day after it began. */
  endNextDay: boolean;
}

const weekSlots = weekDays.length * daySlots;
const slotOf = (hour: number, minutes: number): number => hour * 2 + (minutes > 0 ? 1 : 0);

/** The week as one row of half hours, with those of the range set. What runs past Saturday goes on on Sunday. */
function withRange(week: WanSchedule, range: ScheduleRange, value: "0" | "1"): WanSchedule {
  const slots = weekDays.flatMap((day) => [...week[day].padEnd(daySlots, "1")]);
  const start = slotOf(range.startHour, range.startMinutes);
  const end = slotOf(range.endHour, range.endMinutes) + (range.endNextDay ? daySlots : 0);
  for (const day of range.days) {
    const midnight = weekDays.indexOf(day) * daySlots;
    for (let slot = start; slot < end; slot++) slots[(midnight + slot) % weekSlots] = value;
  }
  return weekOf((_, day) => slots.slice(day * daySlots, (day + 1) * daySlots).join(""));
}

/** A new week that also blocks the range. */
export const addBlockedRange = (week: WanSchedule, range: ScheduleRange): WanSchedule =>
  withRange(week, range, "0");

export const removeBlockedRange = (week: WanSchedule, range: ScheduleRange): WanSchedule =>
  withRange(week, range, "1");

/** A moment at which a blocked stretch begins or ends. */
export interface ScheduleBlock {
  /** 0 is Sunday. */
  day: number;
  hour: number;
  minutes: number;
  /** "9:30 pm" */
  hourText: string;
  /** More than a day away: its time alone would not tell when. */
  dayOfWeekShown: boolean;
  /** Hours from now; 0 when it is past */
  hourOffset: number;
}

export interface SchedulerEvent {
  isCurrentlyBlocked: boolean;
  currentDay: number;
  /** Where the present blocked stretch began, or the next one begins; missing when nothing is blocked */
  startBlock?: ScheduleBlock;
  /** Its end; missing when it never ends */
  endBlock?: ScheduleBlock;
}

/** The router's clock, as its text ("2026-10-02T18:30:00-0700") or as a date whose local time shows it. */
export type RouterClock = string | Date;

/** Minutes since the beginning of the week by that clock. */
function minuteOfWeek(clock: RouterClock): number {
  if (typeof clock !== "string") return clock.getDay() * 1440 + clock.getHours() * 60 + clock.getMinutes();
  const shown = new Date(`${clock.slice(0, 19)}Z`);
  return shown.getUTCDay() * 1440 + shown.getUTCHours() * 60 + shown.getUTCMinutes();
}

/** The blocked stretch that runs now, or else the next one. */
export function getNextSchedulerEvent(week: WanSchedule, clock: RouterClock): SchedulerEvent {
  const slots = weekDays.map((day) => week[day].padEnd(daySlots, "1")).join("");
  const minute = minuteOfWeek(clock);
  const now = Math.floor(minute / 30);
  const currentDay = Math.floor(now / daySlots);
  const isBlocked = (slot: number): boolean => slots[(slot + weekSlots) % weekSlots] === "0";
  const isCurrentlyBlocked = isBlocked(now);
  if (!slots.includes("0")) return { isCurrentlyBlocked, currentDay };
  if (!slots.includes("1")) return { isCurrentlyBlocked, currentDay, startBlock: blockAt(now, minute) };

  let start = now;
  if (isCurrentlyBlocked) while (isBlocked(start - 1)) start--;
  else while (!isBlocked(start)) start++;
  let end = Math.max(start, now);
  while (isBlocked(end)) end++;
  return {
    isCurrentlyBlocked,
    currentDay,
    startBlock: blockAt(start, minute),
    endBlock: blockAt(end, minute),
  };
}

function blockAt(slot: number, now: number): ScheduleBlock {
  const inWeek = (slot + weekSlots) % weekSlots;
  const hour = Math.floor((inWeek % daySlots) / 2);
  const minutes = (inWeek % 2) * 30;
  const away = slot * 30 - now;
  return {
    day: Math.floor(inWeek / daySlots),
    hour,
    minutes,
    hourText: `${hour % 12 || 12}:${minutes === 0 ? "00" : "30"} ${hour < 12 ? "am" : "pm"}`,
    dayOfWeekShown: away >= 1440,
    hourOffset: Math.max(away, 0) / 60,
  };
}
