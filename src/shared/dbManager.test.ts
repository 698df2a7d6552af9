/*
 * Checks the stored schedule rules and templates through local storage, which is emptied before
 * each test. Ranges start at a given half hour of Monday, and `store` writes a list in the form
 * that older releases left behind.
 */
import { beforeEach, expect, it } from "vitest";
import { rangeOf } from "../corvex-lib/corvex-util/weekRanges";
import { addTemplate, findSchedule, loadRulesDB, loadTemplates, takeOverOldStores } from "./dbManager";

beforeEach(() => localStorage.clear());

const range = (start: number) => rangeOf(["monday"], { start, end: 48 });
const store = (key: string, ...scheduleRules: object[]) =>
  localStorage.setItem(key, JSON.stringify({ scheduleRules }));

it("the last twelve ranges are kept as templates, each once", () => {
  // Thirteen ranges go in, so the one that starts at 0 drops out.
  for (let start = 0; start <= 12; start++) addTemplate(range(start));
  expect(loadTemplates()).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12].map(range));
  // The same range as 5 with its end written as hour 24 of the same day. It moves to the end
  // instead of appearing twice. The list is cut to eleven before the double is removed, so 1 goes
  // as well and eleven remain.
  addTemplate({ ...range(5), endHour: 24, endNextDay: false });
  // Turns the start back into half hours: 2:30 gives 2 * 2 + 30 / 30 = 5.
  expect(loadTemplates().map(({ startHour, startMinutes }) => startHour * 2 + startMinutes / 30)).toEqual([
    2, 3, 4, 6, 7, 8, 9, 10, 11, 12, 5,
  ]);
});

it("the lists of an older release are taken over once, and templates only with the rules", () => {
  store("previousPcTemplates.rules", range(1));
  takeOverOldStores();
  expect(loadTemplates()).toEqual([]);

  store("pcSchedules.rules", { macAddresses: ["A", "B"], routerSerialNumber: "1" });
  takeOverOldStores();
  addTemplate(range(2));
  // The old keys are gone by now, so this call must not overwrite the range just added.
  takeOverOldStores();
  expect(loadTemplates()).toEqual([range(1), range(2)]);
  expect(findSchedule(loadRulesDB(), ["A", "B"], "1")).toBeDefined();
  // One shared address is enough, but the serial number has to match too.
  expect(findSchedule(loadRulesDB(), ["B"], "1")).toBeDefined();
  expect(findSchedule(loadRulesDB(), ["C"], "1")).toBeUndefined();
  expect(findSchedule(loadRulesDB(), ["A", "B"], "2")).toBeUndefined();
});
