/*
 * Checks on fake timers when deferred work begins, and when it is dropped.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { globalEvent } from "./globalEvent";
import { afterFirstScreen, afterTap } from "./idle";
import { shown, type ViewEntry } from "./screens";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test("what waits for the first screen begins once: after it, or without one in the end", () => {
  const work = vi.fn();
  afterFirstScreen(work);
  vi.advanceTimersByTime(1000);
  expect(work).not.toHaveBeenCalled();
  // This cancels the 3000 ms fallback, so ten more seconds bring no second run.
  globalEvent.emit("goTo:triggered", {} as ViewEntry);
  vi.advanceTimersByTime(10_000);
  expect(work).toHaveBeenCalledOnce();

  // The event alone set no `shown.path`, so this call waits for the fallback: 3000 + 50 ms.
  afterFirstScreen(work);
  vi.advanceTimersByTime(10_000);
  expect(work).toHaveBeenCalledTimes(2);
});

test("what a tap opens late doesn't open on another screen", () => {
  const work = vi.fn();
  // An untrusted event would run the work at once, leaving no time to change screens.
  const tap = { isTrusted: true } as Event;
  afterTap(tap, work);
  vi.runAllTimers();
  expect(work).toHaveBeenCalledOnce();
  afterTap(tap, work);
  shown.path = "vantrel_wireless";
  vi.runAllTimers();
  expect(work).toHaveBeenCalledOnce();
});
