/*
 * Checks that a week and its 56-character Base64 text convert into each other in both directions,
 * and that malformed input of either kind yields undefined.
 */
import { expect, it } from "vitest";
import { DAY_BLOCKED, defaultSchedule, weekOf } from "../../corvex-lib/corvex-util/week";
import { convertEncodedBlockedDaysToSchedule, getBlockedDaysEncoded } from "./keptWeek";

// The f is 011111 and clears only Sunday's first half hour; the + is 111110 and clears only
// Saturday's last.
it.each([
  ["A".repeat(56), weekOf(() => DAY_BLOCKED)],
  [`f${"/".repeat(55)}`, { ...defaultSchedule, sunday: "0".padEnd(48, "1") }],
  [`${"/".repeat(55)}+`, { ...defaultSchedule, saturday: "0".padStart(48, "1") }],
])("%s stands for its week, as other phones write it", (encoded, week) => {
  expect(getBlockedDaysEncoded(week)).toBe(encoded);
  expect(convertEncodedBlockedDaysToSchedule(encoded)).toEqual(week);
});

it("a malformed week or text gives nothing", () => {
  expect(getBlockedDaysEncoded({ ...defaultSchedule, monday: "1".repeat(47) })).toBeUndefined();
  for (const text of ["", "AAAA", "?".repeat(56)])
    expect(convertEncodedBlockedDaysToSchedule(text)).toBeUndefined();
});
