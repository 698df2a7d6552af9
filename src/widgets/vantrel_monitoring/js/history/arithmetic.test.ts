import { DateTime, Settings } from "luxon";
import { afterEach, expect, test, vi } from "vitest";
import { deviceBand, TimeAxis } from "./geometry";
import { piecesOf } from "./pieces";
import { HistoricalDataCalendar, summaryQueries } from "./range";

function todayIs(date: string) {
  Settings.defaultZone = "America/New_York";
  vi.setSystemTime(DateTime.fromISO(`${date}T12:00`).toMillis());
}

afterEach(() => {
  Settings.defaultZone = "system";
  vi.useRealTimers();
});

test.each([
  ["2024-03-10", "day", 23],
  ["2024-11-03", "day", 25],
  ["2024-03-12", "week", 167],
  ["2024-11-05", "week", 169],
] as const)("on %s a %s has %i hours", (date, tab, hours) => {
  todayIs(date);
  const range = new HistoricalDataCalendar();
  range.setSelection(tab);
  const { start, end } = range.tab();
  expect(end.toUnixInteger() - start.toUnixInteger()).toBe(hours * 3600 - 1);
});

test("the range stays within 60 days, also after midnight has moved them", () => {
  todayIs("2024-06-01");
  const range = new HistoricalDataCalendar();
  range.next();
  expect(range.tab().start.toISODate()).toBe("2024-06-01");
  for (let step = 0; step < 70; step++) range.prev();
  expect(range.tab().start.toISODate()).toBe("2024-04-03");
  todayIs("2024-06-02");
  expect(range.hasPrevious()).toBe(false);
});

test("the day follows the week, but never to before the first kept day", () => {
  todayIs("2024-06-01");
  const range = new HistoricalDataCalendar();
  range.setSelection("week");
  const dayAfter = (step: "prev" | "next", times: number) => {
    for (let count = 0; count < times; count++) range[step]();
    range.updateTabReferenceDate();
    return range.getDefaultDate().toISODate();
  };
  expect([dayAfter("prev", 1), dayAfter("prev", 20), dayAfter("next", 20)]).toEqual([
    "2024-05-19",
    "2024-04-03",
    "2024-06-01",
  ]);
});

test.each([
  ["2024-06-01", [undefined]],
  ["2024-04-15", [86_400, 82_800, 86_400]],
  ["2024-12-01", [86_400, 90_000, 86_400]],
  ["2024-03-10", [86_400, 82_800]],
  ["2024-05-08", [82_800, 86_400]],
])("the calendar of %s asks with the intervals %j, without gaps", (date, intervals) => {
  todayIs(date);
  const queries = summaryQueries();
  expect(queries.map(({ interval }) => interval)).toEqual(intervals);
  expect(queries.slice(1).map(({ start }) => start)).toEqual(queries.slice(0, -1).map(({ end }) => end + 1));
});

const overMidnight = ["2024-05-06T23:50:00", 20 * 60] as const;
const overTwoMidnights = ["2024-05-06T22:00:00", 28 * 3600] as const;

test.each([
  ["its own day", overMidnight, 6, 6, [[6, 23, 600]]],
  ["the next day", overMidnight, 7, 7, [[7, 0, 600]]],
  [
    "a week with both days",
    overMidnight,
    5,
    11,
    [
      [6, 23, 600],
      [7, 0, 600],
    ],
  ],
  ["a day that it fills", overTwoMidnights, 7, 7, [[7, 0, 86_400]]],
  ["its third day", overTwoMidnights, 8, 8, [[8, 0, 7200]]],
  [
    "a week that ends on its second day",
    overTwoMidnights,
    1,
    7,
    [
      [6, 22, 7200],
      [7, 0, 86_400],
    ],
  ],
])("a motion over midnight is cut for %s", (_, [start, duration], first, last, expected) => {
  const pieces = piecesOf(
    [
      ["", start, duration],
      ["0x0002AB", "2024-05-06T10:00:00", 60],
    ],
    { from: +new Date(2024, 4, first), to: +new Date(2024, 4, last, 23, 59, 59), isCombined: true },
  );
  expect(pieces.map(({ start, duration }) => [start.getDate(), start.getHours(), duration])).toEqual(
    expected,
  );
});

test("bars stand at their time of day, and the marker finds the one near it", () => {
  const axis = new TimeAxis(380, new Date(2024, 5, 1));
  const pieces = [18, 6].map((hour) => ({ start: new Date(2024, 4, 6, hour), duration: 600, deviceId: "" }));
  expect(pieces.map(({ start }) => axis.x(start))).toEqual([540, 180]);
  expect([60, 600].map((seconds) => axis.calculateDataWidth(seconds))).toEqual([2, 5]);
  expect([170, 300, 560].map((position) => axis.pieceAt(position, pieces))).toEqual([1, -1, 0]);
  expect(deviceBand(1, 3)).toEqual({ y: 59, height: 58 });
});

test("a week stays where it was scrolled to, unless all its motion is out of sight there", () => {
  const axis = new TimeAxis(380, new Date(2024, 5, 1));
  const at = (hour: number) => ({ start: new Date(2024, 4, 6, hour), duration: 600, deviceId: "" });
  expect(axis.weekOffset(555, [at(7), at(8)])).toBe(180);
  expect(axis.weekOffset(0, [at(22)])).toBe(630);
  expect(axis.weekOffset(555, [at(7), at(15)])).toBeUndefined();
});
