import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { vrex } from "../../corvex-lib/corvex-vrex";
import { uiInterface } from "../../extensions/uiInterface";
import type { Sandbox } from "../../runtime/sandbox";
import { Failure } from "../../vrex-js/failure";
import { saveWifi, type wifiSaves } from "./wifiSave";

const sandbox = { uiInterface } as Sandbox;
const spinner = () => document.querySelector(".waitDialog.showing h2")?.textContent;

beforeEach(() => {
  vi.useFakeTimers();
  for (const level of ["info", "error"] as const) vi.spyOn(console, level).mockImplementation(() => {});
});
afterEach(() => vi.useRealTimers());

const restarting = "Restarting your Wi-Fi...This could take up to a minute";
const configuring = "Configuring Guest Access...This could take up to a minute";

it.each<[keyof typeof wifiSaves, first: string, later: string, isHeld: boolean, patience: number]>([
  ["networks", restarting, restarting, true, 25_000],
  ["radio", restarting, restarting, false, 10_000],
  ["radioFeature", "Restarting your Wi-Fi...This could take a couple of minutes", "", false, 10_000],
  ["guestAccess", configuring, restarting, true, 10_000],
  ["guestSwitch", configuring, restarting, false, 10_000],
  ["macFilter", "Saving...", "", true, 10_000],
])("%s: the spinner says what happens", async (what, first, later, isHeld, patience) => {
  let end = () => {};
  const saving = saveWifi(sandbox, what, () => new Promise<void>((resolve) => (end = resolve)));
  expect(spinner()).toBe(first);
  expect(vrex.getOptions().timeoutDelayWirelessCheck).toBe(patience);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(spinner()).toBe(later || first);
  uiInterface.hideSpinner();
  expect(spinner()).toBe(isHeld ? later || first : undefined);
  end();
  expect(await saving).toBe("saved");
  expect(spinner()).toBeUndefined();
});

it.each([
  ["cutOff", new Failure("interrupted", { result: "failed_to_reconnect_to_router" })],
  ["failed", new Failure("refused", { result: "ErrorInvalidSSID" })],
  ["failed", new Failure("lost")],
  ["failed", new TypeError("a fault of ours")],
])("%s ends the spinner, its hold and the patience (%s)", async (outcome, failure) => {
  expect(await saveWifi(sandbox, "networks", () => Promise.reject(failure))).toBe(outcome);
  expect([spinner(), uiInterface.holdSpinner]).toEqual([undefined, false]);
  expect(vrex.getOptions().timeoutDelayWirelessCheck).toBe(10_000);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(spinner()).toBeUndefined();
});
