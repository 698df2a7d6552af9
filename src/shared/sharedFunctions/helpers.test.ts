/*
 * Checks the shared helpers by their results: speeds and times as text, links per language, the
 * two-tap deletion and the folding of help items. Plain functions run through tables of input and
 * expected text, while the row and help item tests render real markup and hand its elements to the
 * handlers. The time helpers read the `is24Hour` entry of localStorage at each call, so storage
 * and page are emptied before every test.
 */
import { render } from "lit-html";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { getNextSchedulerEvent } from "../../corvex-lib/corvex-util/schedule";
import { defaultSchedule, weekOf } from "../../corvex-lib/corvex-util/week";
import * as languages from "../../runtime/text/languages";
import { cancelDeleteDevice, deletableRow, deleteDevice } from "./deletableList";
import { helpItem, showContent } from "./helpItems";
import { convertTimeToHour, getDayTimeStrings24Hour, getTodayScheduleText } from "./schedule";
import { isDSTSupported, KbToMb, sortStringsAsc } from "./values";
import * as webPages from "./webPages";

beforeEach(() => {
  localStorage.clear();
  document.body.replaceChildren();
});
afterEach(() => void vi.useRealTimers());

// Rounding decides the form: 9999 would be 10.0 with one decimal but reads "10", and 999_999
// rounds up to a thousand, so it moves to the next unit as "1.0". A unit that is passed in is
// kept, however small or large the number gets.
test.each([
  [5432, undefined, "5.4"],
  [9000, undefined, "9.0"],
  [9999, undefined, "10"],
  [12_345, undefined, "12"],
  [999_000, undefined, "999"],
  [999_999, undefined, "1.0"],
  [1_000_000, undefined, "1.0"],
  [1_500_000, undefined, "1.5"],
  [12_000_000, undefined, "12"],
  [50_000, "gb", "0.05"],
  [2_000_000, "mb", "2000"],
] as const)("%d kilobits in %s read %s", (kilobits, unit, text) => expect(KbToMb(kilobits, unit)).toBe(text));

// Accounts tell es-AR, pt-PT and fr-CA from the plain language, whereas the pages fall back to
// en-us for Spanish and Portuguese and put the country first, as in ca-fr.
test.each([
  ["en-US", "en-US", "en-us"],
  ["es-AR", "es-AR", "en-us"],
  ["es-ES", "es", "en-us"],
  ["pt-PT", "pt-PT", "en-us"],
  ["pt-BR", "pt", "en-us"],
  ["fr-CA", "fr-CA", "ca-fr"],
  ["fr-FR", "fr", "fr-fr"],
  ["de-DE", "de", "de-de"],
] as const)("in %s accounts have %s, and the maker's pages %s", (language, account, edition) => {
  vi.spyOn(languages, "currentLanguage").mockReturnValue(language);
  expect(webPages.getCurrentLanguage()).toBe(account);
  expect(webPages.getUrlForPrivacyPolicy()).toMatch(
    new RegExp(`^https://[^/]+/embed/tovn/${edition}/privacy-policy/$`),
  );
  expect(webPages.getUrlForTermsOfService()).toContain(`/embed/tovn/${edition}/terms/`);
  // The licence and the support articles stay under /us/ in every language, and the article's #e
  // must arrive unescaped.
  expect(webPages.getUrlForEula()).toMatch(/\/us\/end-user-license-agreement\/$/);
  expect(webPages.getUrlForKbByArticle("317805#e")).toMatch(/\/us\/support-article\?articleNum=317805#e$/);
});

/** 2026-10-02 is a Friday. Half hours 42 to 47 are from 21:00 to midnight. */
const fridayNight = weekOf((day) => (day === "friday" ? "1".repeat(43).padEnd(48, "0") : "1".repeat(48)));

// Friday has 43 ones, slots 0 to 42, so the zeros begin at slot 43, which is 21:30, and last until
// midnight. During the stretch the result is an object with its end, not a sentence.
test.each([
  ["before it", fridayNight, "2026-10-02T18:00:00-0700", false, "Off 9:30 pm - 12:00 am"],
  ["before it, on a 24-hour phone", fridayNight, "2026-10-02T18:00:00-0700", true, "Off 21:30 - 0:00"],
  ["while it lasts", fridayNight, "2026-10-02T22:00:00-0700", false, { day: "", time: "12:00 am" }],
  ["a day early", fridayNight, "2026-10-01T18:00:00-0700", false, ""],
  ["without any", defaultSchedule, "2026-10-02T18:00:00-0700", false, ""],
] as const)("the tile's line on a Friday night without Wi-Fi, %s", (_, week, clock, is24Hour, text) => {
  localStorage.setItem("is24Hour", String(is24Hour));
  expect(getTodayScheduleText(getNextSchedulerEvent(week, clock))).toEqual(text);
});

test("a stretch that ends days later names the day", () => {
  // Friday is off from slot 40, 20:00, and Saturday all day, so the end falls on Sunday at 0:00.
  const weekend = weekOf((_, number) =>
    number === 5 ? "1".repeat(40).padEnd(48, "0") : (number === 6 ? "0" : "1").repeat(48),
  );
  const text = getTodayScheduleText(getNextSchedulerEvent(weekend, "2026-10-02T18:00:00-0700"));
  expect(text).toBe("Off 8:00 pm - Sun 12:00 am");
});

test("a shown time is read back as its hour", () => {
  const times = ["12:00 am", "12:30 am", "12:30 pm", "11:30 pm", "23:30"];
  // The text must equal one of the 48 shown times: "11:30 pm" is slot 47, halved and rounded down
  // to 23, while "23:30" matches none on a 12-hour phone.
  expect(times.map(convertTimeToHour)).toEqual([0, 0, 12, 23, undefined]);
  localStorage.setItem("is24Hour", "true");
  const hours = ["0:30", "23:30"].map(convertTimeToHour);
  localStorage.removeItem("is24Hour");
  expect(hours).toEqual([0, 23]);
});

test("half hours, names and summer time", () => {
  // Slots outside 0 to 47 give undefined here; only `halfHourText` wraps them into the next day.
  expect([0, 1, 47, 48, -1].map(getDayTimeStrings24Hour)).toEqual([
    "0:00",
    "0:30",
    "23:30",
    undefined,
    undefined,
  ]);
  expect(["apple", "Zed", "apple"].sort(sortStringsAsc)).toEqual(["Zed", "apple", "apple"]);
  const offsets = vi.spyOn(Date.prototype, "getTimezoneOffset").mockReturnValue(60);
  expect(isDSTSupported()).toBe(false);
  // An arrow function would not receive the Date as `this`. July alone differs, which is enough to
  // count as summer time.
  offsets.mockImplementation(function (this: Date) {
    return this.getMonth() === 6 ? 0 : 60;
  });
  expect(isDSTSupported()).toBe(true);
});

/**
 * Each row needs its `li`, because `deleteDevice` returns false without one.
 */
function list(...names: string[]): HTMLElement[] {
  const entries = names.map((name) => {
    const entry = document.createElement("li");
    render(deletableRow({ title: name }), entry);
    return entry;
  });
  const ul = document.createElement("ul");
  ul.append(...entries);
  document.body.append(ul);
  return entries;
}

test("a row goes with the second tap", () => {
  const [, row] = list("a", "b", "c") as [HTMLElement, HTMLElement];
  const remove = vi.fn(() => row.remove());
  const control = (name: string) => row.querySelector<HTMLElement>(name) as HTMLElement;
  expect(deleteDevice(control(".trash"), remove)).toBe(false);
  // Cancelling clears the `confirm` class, so the next tap asks again instead of removing.
  cancelDeleteDevice(control(".cancel"));
  expect(deleteDevice(control(".trash"), remove)).toBe(false);
  expect(remove).not.toHaveBeenCalled();
  expect(deleteDevice(control(".slidingButtons .delete"), remove)).toBe(true);
  expect(remove).toHaveBeenCalledOnce();
});

test("what was open within a help item is folded with it, but for a list of features", () => {
  const inner = () => helpItem({ title: "inner", content: "x" });
  const page = document.createElement("div");
  render(helpItem({ title: "outer", content: inner() }), page);
  const [outer, nested] = page.querySelectorAll("details");
  const header = page.querySelector(".itemHeader") as HTMLElement;
  // Sets the state as it is before the browser toggles the item: an open outer one is about to
  // fold.
  const tap = (isOpen: boolean) => {
    Object.assign(outer as object, { open: isOpen });
    Object.assign(nested as object, { open: true });
    showContent(header);
    return nested?.open;
  };
  expect(tap(true)).toBe(false);
  page.className = "featuresList";
  expect(tap(true)).toBe(true);
});
