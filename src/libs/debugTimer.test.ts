/*
 * Checks the messages of `debugTimer` on a fake clock, with `overrideLog` first off and then on.
 */
import { expect, test, vi } from "vitest";
import { debugTimer } from "./debugTimer";

test("a stopwatch starts, stops and starts anew, and writes only when it is wanted", () => {
  vi.useFakeTimers();
  const log = vi.spyOn(console, "log").mockReturnValue();
  debugTimer("a");
  expect(log).not.toHaveBeenCalled();

  window.overrideLog = true;
  // The call above must not have started the watch, or this one would write Finish.
  debugTimer("a");
  vi.advanceTimersByTime(1500);
  debugTimer("a");
  debugTimer("a");
  expect(log.mock.calls.flat()).toEqual([
    "TIMER (a) did Start",
    "TIMER (a) did Finish (1500 ms or 1.5s)",
    "TIMER (a) did Start",
  ]);
  delete window.overrideLog;
  vi.useRealTimers();
});
