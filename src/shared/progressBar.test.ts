/*
 * Drives ProgressBar and Progression with fake timers, so minutes pass at once and exact
 * milliseconds can be asserted. The bar's animate method is a mock: the tests read the start, end
 * and duration it was given instead of measuring movement. They cover re-timing by steps, one-time
 * callbacks, the countdown text, and stopping or removing a bar.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { ProgressBar, Progression } from "./progressBar";

let el: HTMLElement;
const animate = vi.fn();

beforeEach(() => {
  vi.useFakeTimers();
  el = document.createElement("div");
  const bar = Object.assign(document.createElement("div"), { className: "bar", animate });
  el.append(bar, Object.assign(document.createElement("p"), { className: "time" }));
});
// Clears the recorded calls, since the mock is shared and the tests count calls from zero.
afterEach(() => animate.mockReset());

/** The latest movement: from, to, milliseconds. */
const movement = () => {
  const [[from, to], { duration }] = animate.mock.lastCall as [{ transform: string }[], { duration: number }];
  // Cuts a seven-character prefix such as scaleX( and the closing bracket, leaving the number.
  return [from, to].map((frame) => Number(frame?.transform.slice(7, -1))).concat(duration);
};

const steps = [
  { id: "found", duration: 60 },
  { id: "joined", duration: 30 },
  { id: "ready", duration: 10 },
];

// The steps total 100 seconds, so after 20 the bar stands at 0.2. Finishing found leaves 30 + 10
// seconds for the rest. A step out of turn, an unknown one or a repeated one starts no new
// movement.
test("each step that is done re-times the rest, from where the bar stands", () => {
  const bar = new ProgressBar(el, steps).start();
  expect(movement()).toEqual([0, 1, 100_000]);
  vi.advanceTimersByTime(20_000);
  bar.emit("joined");
  bar.emit("nothing");
  expect(animate).toHaveBeenCalledOnce();
  bar.emit("found");
  expect(movement()).toEqual([0.2, 1, 40_000]);
  bar.emit("found");
  expect(animate).toHaveBeenCalledTimes(2);
});

test("the callback comes once, when the bar is full", () => {
  const callback = vi.fn();
  const bar = new ProgressBar(el, undefined, { duration: 60, callback }).start();
  bar.update(50);
  vi.advanceTimersByTime(10_000);
  expect(callback).not.toHaveBeenCalled();
  const closeScreen = vi.fn();
  // The second complete call comes after the bar has filled and must not run either callback
  // again.
  bar.complete(0.5, closeScreen);
  vi.advanceTimersByTime(500);
  bar.complete();
  vi.advanceTimersByTime(500);
  expect([callback.mock.calls.length, closeScreen.mock.calls.length]).toEqual([1, 1]);
});

test("it counts down in minutes and seconds until its screen closes", () => {
  const callback = vi.fn();
  const bar = new ProgressBar(el, [], { duration: 66, callback }).start();
  // One second off 66 leaves 65, shown as 01:05; after clearTimer the text freezes there.
  vi.advanceTimersByTime(1000);
  expect(el.querySelector(".time")?.textContent).toBe("01:05");
  bar.clearTimer();
  vi.advanceTimersByTime(100_000);
  expect([el.querySelector(".time")?.textContent, callback.mock.calls.length]).toEqual(["01:05", 0]);
});

test("a bar without an end moves only when told to", () => {
  const bar = new ProgressBar(el, [], { duration: Number.POSITIVE_INFINITY }).start();
  expect(animate).not.toHaveBeenCalled();
  bar.update(30);
  expect(movement()).toEqual([0, 0.3, 300]);
});

test("a timed bar finishes once, also when it began anew; a removed one is silent", () => {
  const progression = new Progression(el, 3000);
  const finished = vi.fn();
  const progress = vi.fn();
  progression.event.on("finished", finished);
  progression.event.on("progress", progress);
  progression.start();
  vi.advanceTimersByTime(2700);
  progression.reset(6000);
  vi.advanceTimersByTime(5999);
  // Progress comes every 300 ms: 9 times in 2700 ms, then 19 times in 5999 ms, as the twentieth
  // falls on the final millisecond together with finished.
  expect([progress.mock.calls.length, finished.mock.calls.length]).toEqual([9 + 19, 0]);
  vi.advanceTimersByTime(1);
  expect([progress.mock.lastCall, finished.mock.calls.length]).toEqual([[100], 1]);
  progression.reset();
  progression.remove();
  vi.advanceTimersByTime(10_000);
  expect([finished.mock.calls.length, el.querySelector(".progress-bar")]).toEqual([1, null]);
});
