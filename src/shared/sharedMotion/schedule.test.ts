import fc from "fast-check";
import { describe, expect, test, vi } from "vitest";
import { getLocalTime } from "../../extensions/models/localeModel";
import { getCurrentMinutesOfWeek } from "./routerClock";
import { getScheduleDateTimeFormat, getScheduleStatus, getScheduleTimeInstant } from "./schedule";
import { getMotionScheduleTimeArr, getUntilTextMessage } from "./scheduleTexts";

const at = (day: number, hour: number) => day * 1440 + hour * 60;
const schedule = (day: number, from: number, to: number, active = true) => ({
  timeInstant: getScheduleTimeInstant({ date: [day], startTime: from * 60, endTime: to * 60 }),
  active,
});

describe("a schedule as it is stored", () => {
  test.each([
    [[6], 1320, 1560, [0, 120, 9960, 10_080]],
    [[5, 6], 1320, 1560, [0, 120, 8520, 8760, 9960, 10_080]],
    [[6], 1200, 1440, [9840, 10_080]],
  ])("days %j from %i to %i", (date, startTime, endTime, stored) => {
    expect(getScheduleTimeInstant({ date, startTime, endTime })).toEqual(stored);
  });

  test("comes back as the user has entered it", () => {
    const forms = fc
      .tuple(fc.subarray([0, 1, 2, 3, 4, 5, 6], { minLength: 1 }), fc.nat(95), fc.nat(190))
      .filter(([, start, end]) => end >= start)
      .map(([date, start, end]) => ({
        date,
        startTime: start * 15,
        endTime: end * 15 + 15,
        endNextDay: end >= 95,
        active: true,
      }));
    fc.assert(
      fc.property(forms, (form) => {
        expect(
          getScheduleDateTimeFormat({ timeInstant: getScheduleTimeInstant(form), active: true }),
        ).toEqual(form);
      }),
      { numRuns: 2000, seed: 1 },
    );
  });
});

test.each([
  ["over Saturday midnight", [schedule(6, 22, 26)], at(0, 1), { currentSchedule: { date: [6] } }],
  [
    "the later end",
    [schedule(1, 8, 18), schedule(1, 7, 20)],
    at(1, 9),
    { currentSchedule: { endTime: 1200 } },
  ],
  [
    "the later start",
    [schedule(1, 7, 18), schedule(1, 8, 18)],
    at(1, 9),
    { currentSchedule: { startTime: 480 } },
  ],
  [
    "one that is over",
    [schedule(3, 8, 10), schedule(4, 8, 10)],
    at(3, 12),
    { currentSchedule: null, nextSchedule: { date: [4] } },
  ],
  [
    "one that is off",
    [schedule(3, 8, 18, false), schedule(1, 8, 10)],
    at(3, 12),
    { currentSchedule: null, nextSchedule: { date: [1] } },
  ],
])("the current and the next schedule: %s", (_, schedules, now, status) => {
  expect(getScheduleStatus(schedules, now)).toMatchObject(status);
});

test.each([
  [false, -1, "Off all day, every day"],
  [false, 10_100, "Off until: 12:20 am next Sunday"],
  [false, at(1, 9), "Off until: 9:00 am Monday"],
  [true, 10_100, "On until: 12:20 am Sunday"],
])("on Monday at nine, alerts %s until %i read %s", (notification, until, text) => {
  expect(getUntilTextMessage({ notification, until }, at(1, 9))).toBe(text);
});

test("the end picker runs on through the next day", () => {
  const entries = getMotionScheduleTimeArr("end", 495);
  expect([entries[0], entries.at(-1)]).toEqual([
    { display: "8:15 am", value: 495 },
    { display: "11:45 pm (Next day)", value: 2865 },
  ]);
});

test("the router's clock has its daylight saving, and its week begins on Sunday", () => {
  vi.spyOn(Date, "now").mockReturnValue(Date.parse("2026-07-05T07:30:00Z"));
  getLocalTime.set("currentTime", "2026-07-04T20:00:00-0700");
  expect(getCurrentMinutesOfWeek()).toBe(30);
});
