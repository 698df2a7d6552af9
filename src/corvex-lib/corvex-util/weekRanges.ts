import type { WanSchedule } from "../corvex-vrex/actions/parentalcontrol";
import { addBlockedRange, removeBlockedRange, type ScheduleRange } from "./schedule";
import { DAY_BLOCKED, daySlots, defaultSchedule, type WeekDay, weekDays } from "./week";

/** Half hours from the midnight before the start. An end on the next day is 48 or more. */
export interface RangeTimes {
  start: number;
  end: number;
}

export const timesOf = (range: ScheduleRange): RangeTimes => ({
  start: range.startHour * 2 + Math.sign(range.startMinutes),
  end: range.endHour * 2 + Math.sign(range.endMinutes) + (range.endNextDay ? daySlots : 0),
});

/** An end at midnight becomes 0:00 of the next day. */
export const rangeOf = (days: readonly WeekDay[], { start, end }: RangeTimes): ScheduleRange => ({
  days,
  startHour: Math.floor(start / 2),
  startMinutes: (start % 2) * 30,
  endHour: Math.floor((end % daySlots) / 2),
  endMinutes: (end % 2) * 30,
  endNextDay: end >= daySlots,
});

/** Midnight is the same end, whether it is written as 24:00 or as 0:00 of the next day. */
export function isSameRange(one: ScheduleRange, other: ScheduleRange): boolean {
  const [a, b] = [timesOf(one), timesOf(other)];
  return a.start === b.start && a.end === b.end && one.days.join() === other.days.join();
}

const slotsOf = (week: WanSchedule): string =>
  weekDays.map((day) => week[day].padEnd(daySlots, "1")).join("");

/** The week is a ring: Saturday runs into Sunday. */
const isBlockedAt = (slots: string, slot: number): boolean =>
  slots[(slot + slots.length) % slots.length] === "0";

/**
 * The ranges that make up a week, ordered by first day and start. A wholly blocked day is a range of its own, so no
 * range crosses more than one midnight. Days with equal times share a record, and an end at midnight is hour 24.
 */
export function getUniqueWeekRanges(week: WanSchedule): ScheduleRange[] {
  const slots = slotsOf(week);
  const isWholeDay = weekDays.map((day) => week[day] === DAY_BLOCKED);
  const isInStretch = (slot: number) =>
    isBlockedAt(slots, slot) && !isWholeDay[Math.floor((slot + slots.length) / daySlots) % weekDays.length];
  const found = new Map<string, RangeTimes & { days: WeekDay[] }>();
  const add = (day: WeekDay, start: number, end: number) => {
    const key = `${start}-${end}`;
    found.set(key, { start, end, days: [...(found.get(key)?.days ?? []), day] });
  };
  for (const [number, day] of weekDays.entries()) {
    const midnight = number * daySlots;
    if (isWholeDay[number]) add(day, 0, daySlots);
    for (let start = 0; start < daySlots; start++) {
      if (!isInStretch(midnight + start) || isInStretch(midnight + start - 1)) continue;
      let end = start;
      while (isInStretch(midnight + end)) end++;
      add(day, start, end);
    }
  }
  return [...found.values()].map(({ days, ...times }) => ({
    ...rangeOf(days, times),
    ...(times.end === daySlots && { endHour: 24, endNextDay: false }),
  }));
}

/** Whether the range overlaps or touches anything that the week blocks already. */
export function isAddAdjacentOrOverlapping(week: WanSchedule, range: ScheduleRange): boolean {
  const slots = slotsOf(week);
  const added = [...slotsOf(addBlockedRange(defaultSchedule, range))];
  return added.some(
    (value, slot) => value === "0" && [-1, 0, 1].some((step) => isBlockedAt(slots, slot + step)),
  );
}

export const isEditAdjacentOrOverlapping = (
  week: WanSchedule,
  oldRange: ScheduleRange,
  range: ScheduleRange,
): boolean => isAddAdjacentOrOverlapping(removeBlockedRange(week, oldRange), range);
