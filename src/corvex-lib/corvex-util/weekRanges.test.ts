/*
 * Checks that a week of half-hour slots and its list of blocked ranges convert into each other
 * without loss. Two property tests build random weeks, then rebuild each from its ranges and take
 * the ranges out one at a time. The other cases pin worked examples: days that share a record, the
 * two spellings of midnight, and contact across the end of the week.
 */
import fc from "fast-check";
import { describe, expect, it } from "vitest";
import { addBlockedRange, removeBlockedRange } from "./schedule";
import { defaultSchedule, type WeekDay, weekDays, weekOf } from "./week";
import {
  getUniqueWeekRanges,
  isAddAdjacentOrOverlapping,
  isEditAdjacentOrOverlapping,
  isSameRange,
  rangeOf,
} from "./weekRanges";

/**
 * Hours may be halves: 23.5 becomes slot 47, which is 23:30. A `to` above 24 runs into the next
 * day.
 */
const hours = (day: WeekDay, from: number, to: number) => rangeOf([day], { start: from * 2, end: to * 2 });
const blockedIn = (week: object) => Object.values(week).join("").replaceAll("1", "").length;

/** Runs of every length, so that whole days and stretches across Saturday night are common. */
const weeks = fc
  .tuple(
    fc.boolean(),
    fc.array(fc.oneof(fc.integer({ min: 1, max: 130 }), fc.constant(48)), { maxLength: 30 }),
  )
  .map(([startsBlocked, runs]) => {
    // Neighbouring runs alternate between blocked and free, and the padding continues that
    // alternation up to 7 × 48 = 336 slots.
    const bit = (run: number) => String((run + Number(!startsBlocked)) % 2);
    const slots = runs
      .map((length, run) => bit(run).repeat(length))
      .join("")
      .padEnd(336, bit(runs.length));
    // Frozen, so a helper that wrote into its argument would throw.
    return Object.freeze(weekOf((_, day) => slots.slice(day * 48, day * 48 + 48)));
  });

describe("the ranges of any week", () => {
  it("give the week back, and each fits into the editor", () => {
    fc.assert(
      fc.property(weeks, (week) => {
        const ranges = getUniqueWeekRanges(week);
        for (const range of ranges) Object.freeze(Object.freeze(range).days);
        expect(ranges.reduce(addBlockedRange, defaultSchedule)).toEqual(week);
        expect(ranges.filter(({ endHour, endNextDay }) => endHour > (endNextDay ? 23 : 24))).toEqual([]);
      }),
      { seed: 1 },
    );
  });

  it("free exactly their own half hours when they are removed", () => {
    fc.assert(
      fc.property(weeks, (week) => {
        for (const range of getUniqueWeekRanges(week)) {
          const rest = removeBlockedRange(week, range);
          // Blocking the range alone in a free week counts its own half hours.
          expect(blockedIn(rest)).toBe(blockedIn(week) - blockedIn(addBlockedRange(defaultSchedule, range)));
          expect(addBlockedRange(rest, range)).toEqual(week);
        }
      }),
      { seed: 1 },
    );
  });
});

it("school nights are one range, and a blocked weekend is three", () => {
  const nights = rangeOf(weekDays.slice(0, 5), { start: 40, end: 60 });
  expect(getUniqueWeekRanges(addBlockedRange(defaultSchedule, nights))).toEqual([nights]);

  // Saturday's 44 hours fill that day and reach Sunday 20:00, which is listed first.
  const weekend = [hours("friday", 20, 24), hours("saturday", 0, 44)].reduce(
    addBlockedRange,
    defaultSchedule,
  );
  const toMidnight = { endHour: 24, endNextDay: false };
  const ranges = getUniqueWeekRanges(weekend);
  expect(ranges).toEqual([
    hours("sunday", 0, 20),
    { ...hours("friday", 20, 24), ...toMidnight },
    { ...hours("saturday", 0, 24), ...toMidnight },
  ]);
  expect(isSameRange(ranges[1]!, hours("friday", 20, 24))).toBe(true);
});

it.each([
  [hours("saturday", 22, 24), true],
  [hours("saturday", 22, 23.5), false],
  [hours("sunday", 6, 8), true],
  [hours("sunday", 6.5, 8), false],
  [hours("sunday", 2, 3), true],
])("%j meets Sunday from midnight to 6:00: %s", (range, expected) => {
  const morning = hours("sunday", 0, 6);
  const week = addBlockedRange(defaultSchedule, morning);
  expect(isAddAdjacentOrOverlapping(week, range)).toBe(expected);
  // The old range is taken out first, so a range never collides with the one it replaces.
  expect(isEditAdjacentOrOverlapping(week, morning, range)).toBe(false);
});
