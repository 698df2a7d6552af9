/*
 * Opens the wheel in a started app, picks an entry and checks what `pickFromWheel` answers for
 * each way of closing the sheet. An answer exists only once the sheet has ended, so the promise is
 * kept unawaited while the taps run.
 */
import { expect, test } from "vitest";
import { type App, startApp } from "../../../../testing/startApp";
import type { WheelOptions } from "./wheelPicker";

const entries = ["one", "two", "three"].map((label, value) => ({ label, value, isDisabled: value === 1 }));
const tapOutside = (app: App) => app.all(".wheelPicker")[0]?.click();

test.each<[string, Partial<WheelOptions>, (app: App) => unknown, number | undefined]>([
  ["Done takes the entry", {}, (app) => app.tap("Done"), 2],
  ["Cancel takes nothing", {}, (app) => app.tap("Cancel"), undefined],
  ["the back key takes nothing", {}, (app) => app.back(), undefined],
  ["a tap outside takes nothing", {}, tapOutside, undefined],
  ["a tap outside takes the entry where that is asked for", { confirmsOutside: true }, tapOutside, 2],
])("%s", async (_, options, end, expected) => {
  const app = await startApp();
  const { pickFromWheel } = await import("./wheelPicker");
  const picked = pickFromWheel({ title: "Count", entries, value: 0, ...options });
  await app.tap("three");
  await end(app);
  expect(await picked).toBe(expected);
});

test("the wheel never starts on a disabled entry", async () => {
  const app = await startApp();
  const { pickFromWheel } = await import("./wheelPicker");
  // Value 1 belongs to the disabled entry at index 1. The first enabled index from there on is 2,
  // and Done without any choice takes it.
  const picked = pickFromWheel({ title: "Count", entries, value: 1 });
  await app.tap("Done");
  expect(await picked).toBe(2);
});
