/*
 * Checks how blocked ranges are written into a week and how the next blocked stretch is read back
 * from it. A day is a text of 48 half hours in which 0 blocks and 1 allows. The first group adds
 * and removes ranges and compares whole weeks, so a stray slot on another day fails too; the
 * second puts fixed clocks before, inside and after one stretch.
 */
import { describe, expect, it } from "vitest";
import { addBlockedRange, getNextSchedulerEvent, removeBlockedRange } from "./schedule";
import { DAY_BLOCKED, DAY_UNBLOCKED, defaultSchedule, weekOf } from "./week";

const night = { startHour: 22, startMinutes: 0, endHour: 6, endMinutes: 30, endNextDay: true };
/**
 * 22:00 is slot 44, which leaves four blocked half hours before midnight.
 */
const evening = "1".repeat(44) + "0".repeat(4);
/**
 * 6:30 is slot 13, the first free one.
 */
const morning = "0".repeat(13) + "1".repeat(35);

describe("a blocked range", () => {
  it("runs over midnight, from Saturday into Sunday", () => {
    const week = addBlockedRange(defaultSchedule, { ...night, days: ["saturday"] });
    // Sunday opens the week, so what runs past Saturday wraps round to the front.
    expect(week).toEqual({ ...defaultSchedule, saturday: evening, sunday: morning });
    expect(removeBlockedRange(week, { ...night, days: ["saturday"] })).toEqual(defaultSchedule);
  });

  it("moves without leaving anything behind", () => {
    const old = { ...night, days: ["monday" as const] };
    const next = { startHour: 12, startMinutes: 30, endHour: 24, endMinutes: 0, endNextDay: false };
    const week = addBlockedRange(removeBlockedRange(addBlockedRange(defaultSchedule, old), old), {
      ...next,
      days: ["friday"],
    });
    // 12:30 is slot 25, and hour 24 is slot 48, so the zeros reach the end of Friday and leave
    // Saturday alone.
    expect(week).toEqual({ ...defaultSchedule, friday: "1".repeat(25) + "0".repeat(23) });
  });
});

describe("the next event of a schedule", () => {
  // Blocks Friday 22:00 to Saturday 6:30. At 1:10 the end is 5 hours 20 minutes away, hence 16 /
  // 3, and the past start counts as 0. At 6:30 sharp the stretch is over, so the search crosses
  // the week's end: 159.5 hours to the next start, 168 to its end.
  const week = addBlockedRange(defaultSchedule, { ...night, days: ["friday"] });
  // 2026-10-02 is a Friday.
  it.each([
    ["before it", "2026-10-02T18:30:00-0700", false, [5, "10:00 pm", 3.5, false], [6, "6:30 am", 12, false]],
    [
      "while it runs",
      "2026-10-03T01:10:00-0700",
      true,
      [5, "10:00 pm", 0, false],
      [6, "6:30 am", 16 / 3, false],
    ],
    [
      "right after it",
      "2026-10-03T06:30:00-0700",
      false,
      [5, "10:00 pm", 159.5, true],
      [6, "6:30 am", 168, true],
    ],
  ])("%s", (_when, clock, isCurrentlyBlocked, start, end) => {
    const event = getNextSchedulerEvent(week, clock);
    const told = ({ day, hourText, hourOffset, dayOfWeekShown } = event.startBlock!) => [
      ...[day, hourText, hourOffset, dayOfWeekShown],
    ];
    expect(event.isCurrentlyBlocked).toBe(isCurrentlyBlocked);
    expect(told(event.startBlock)).toEqual(start);
    expect(told(event.endBlock)).toEqual(end);
    // Without its offset the text is read as local time, so the date shows the same wall clock.
    expect(getNextSchedulerEvent(week, new Date(clock.slice(0, 19)))).toEqual(event);
  });

  it("is missing where there is none", () => {
    const clock = "2026-10-02T18:30:00+0000";
    expect(
      getNextSchedulerEvent(
        weekOf(() => DAY_UNBLOCKED),
        clock,
      ),
    ).toEqual({
      isCurrentlyBlocked: false,
      currentDay: 5,
    });
    const always = getNextSchedulerEvent(
      weekOf(() => DAY_BLOCKED),
      clock,
    );
    // With no free slot to search for, the stretch counts as starting now.
    expect(always).toMatchObject({ isCurrentlyBlocked: true, startBlock: { hourOffset: 0 } });
    expect(always.endBlock).toBeUndefined();
  });
});
