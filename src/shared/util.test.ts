/*
 * Checks the model tables, the onboarding time limits, the countdown and the promise limit on a
 * fake clock, with both web storages emptied after each test so that no flag reaches the next
 * case.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { Sandbox } from "../runtime/sandbox";
import {
  childNodeRemainingTime,
  childNodeTimeouts,
  getModelType,
  getSuffix,
  promiseTimeout,
  Timer,
} from "./util";

// The fake clock replaces Date as well, which the countdown reads to work out the elapsed time.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  localStorage.clear();
  sessionStorage.clear();
});

// The lower-case model shows that the type ignores case. QX100E is not on the exact list with
// QX100, so it gets a suffix of its own.
test.each([
  ["rk6600", "mesh", "_router"],
  ["QX100", "node", "_zu"],
  ["QX100E", "node", "_p"],
  ["QX300", "node", ""],
  ["RV7350", "router", ""],
])("%s is a %s with the picture '%s'", (model, type, suffix) => {
  expect([getModelType(model), getSuffix(model)]).toEqual([type, suffix]);
});

test.each([
  { supported: "true", isFromMenu: true, seconds: 270 },
  { supported: "false", isFromMenu: true, seconds: 125 },
  { supported: "true", isFromMenu: false, seconds: 125 },
])(
  "the backhaul step gets $seconds s (power table: $supported, from the menu: $isFromMenu)",
  ({ supported, isFromMenu, seconds }) => {
    localStorage.setItem("isPowerTableSupported", supported);
    if (isFromMenu) sessionStorage.setItem("addNimbraFromMenu", "true");
    const powerTableModel = { attributes: { country: "USA", isPowerTableSelectable: true } };
    const sandbox = { sharedModels: { routerAdmin: { powerTableModel } } } as unknown as Sandbox;
    expect(childNodeTimeouts({ id: "backhaul", sandbox })).toBe(seconds);
    // 210 + 125 + 30 = 365, and 210 more for onboarding makes 575. No sandbox is passed on here,
    // so the backhaul counts as 125 even where the step itself gets 270.
    expect([childNodeRemainingTime(true), childNodeRemainingTime(false)]).toEqual([365, 575]);
  },
);

test("a countdown never gives less than 0.3 s, and keeps its length when it is reset without one", () => {
  const timer = new Timer(10);
  vi.advanceTimersByTime(9900);
  // After 9.9 s the true rest is 0.1, which is raised to 0.3.
  expect([timer.getRemaining(), timer.isExpired()]).toEqual([0.3, false]);
  vi.advanceTimersByTime(100);
  expect(timer.isExpired()).toBe(true);
  timer.reset(0);
  expect(timer.getRemaining()).toBe(10);
});

test("a promise fails at its limit, and one that settles before leaves no timer", async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  await expect(promiseTimeout(Promise.resolve(5), 1000)).resolves.toBe(5);
  expect(vi.getTimerCount()).toBe(0);
  // The expectation is attached before the clock moves, so the rejection finds a handler waiting.
  const late = expect(promiseTimeout(new Promise(() => {}), 1000, "scan")).rejects.toThrow(
    "scan: Timed out in 1000ms.",
  );
  await vi.advanceTimersByTimeAsync(1000);
  await late;
});
