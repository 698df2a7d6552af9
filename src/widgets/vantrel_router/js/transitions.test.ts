/*
 * Checks how one screen gives way to another: the slides, the closing of the old screen, the tap
 * blocker and the focus. A recorder takes the place of HTMLElement.animate and writes its calls
 * into moves, while fake timers let a test stop within a slide. start shows home and makes
 * home/second ahead, so that both screens can be reached through screenAt before the navigation
 * under test.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { globalEvent } from "../../../runtime/globalEvent";
import { forget, screenAt, startTestRouter, widget } from "./testing";

/**
 * The async variant also lets promise callbacks run between the timers, which the router's loading
 * of widgets relies on.
 */
const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);
/** "second X(100%) X(0%) 300": who moves, from where to where, in how many milliseconds */
const moves: string[] = [];

beforeEach(() => {
  vi.useFakeTimers();
  HTMLElement.prototype.animate = function (frames, options) {
    // Any element that is not home's counts as "second", so the labels hold for these two screens
    // only.
    const name = this === screenAt("home").el ? "first" : "second";
    const places = (frames as Keyframe[]).map(({ transform }) => String(transform).replace("translate", ""));
    moves.push([name, ...places, (options as EffectTiming).duration].join(" "));
    return { cancel() {} } as Animation;
  };
});
afterEach(() => {
  vi.useRealTimers();
  forget();
  // The direction class sits on the document element, which the tests share, and would turn the
  // next test's slides round.
  document.documentElement.className = "";
  moves.length = 0;
});

async function start() {
  const { sandbox, router } = startTestRouter({ "/widgets/home/main.ts": widget({ index: {}, second: {} }) });
  globalEvent.emit("navigate", "home");
  await router.preloadViews(["home/second"]);
  // 500 ms outlasts both a slide of 300 and the blocker's 400, so a test begins with nothing under
  // way.
  await pass(500);
  return sandbox;
}

const fromRight = (incoming: string, outgoing: string) => [
  `${incoming} X(100%) X(0%) 300`,
  `${outgoing} X(0%) X(-100%) 300`,
];
const fromLeft = (incoming: string, outgoing: string) => [
  `${incoming} X(-100%) X(0%) 300`,
  `${outgoing} X(0%) X(100%) 300`,
];

test.each([
  { what: "a screen", forward: fromRight("second", "first"), back: fromLeft("first", "second") },
  {
    what: "a screen from right to left",
    direction: "rightToLeft",
    forward: fromLeft("second", "first"),
    back: fromRight("first", "second"),
  },
  {
    what: "a sheet",
    pageTransition: true,
    forward: ["second Y(100%) Y(0%) 300"],
    back: ["second Y(0%) Y(100%) 300"],
  },
])("$what slides in, and out the way it came", async ({ direction = "", pageTransition, forward, back }) => {
  document.documentElement.className = direction;
  const { history } = await start();
  // Set on the screen made ahead, as the same object is opened by the navigation that follows.
  Object.assign(screenAt("home/second"), { pageTransition });
  globalEvent.emit("navigate", "home/second");
  await pass(500);
  // The recorder is not emptied after start, so this also shows that opening home moved nothing.
  // splice(0) then clears it for the way back.
  expect(moves.splice(0)).toEqual(forward);
  history.back();
  await pass(500);
  expect(moves).toEqual(back);
});

test("the last screen closes when the slide is over, and taps count a moment later", async () => {
  await start();
  const state = () => [screenAt("home").isOpen, document.querySelector(".blocker") !== null];
  globalEvent.emit("navigate", "home/second");
  // The slide ends at 300 ms and the blocker goes at 400: the three looks are at 299, 300 and 400.
  await pass(299);
  expect(state()).toEqual([true, true]);
  await pass(1);
  expect(state()).toEqual([false, true]);
  await pass(100);
  expect(state()).toEqual([false, false]);
});

test("the focus goes to the new screen's title, and back to the control that led away", async () => {
  const { history } = await start();
  const second = screenAt("home/second");
  second.headerText = "Second";
  second.updateNow();
  const button = screenAt("home").$("button");
  // Only a link or button that has the focus when the screen is left is remembered for the way
  // back.
  button?.focus();
  globalEvent.emit("navigate", "home/second");
  await pass(500);
  expect(document.activeElement?.textContent).toBe("Second");
  history.back();
  await pass(500);
  expect(document.activeElement).toBe(button);
});

test("a screen that was made ahead waits unseen, and is not drawn again when it opens", async () => {
  await start();
  const { el, life } = screenAt("home/second");
  // life is the screen's own array, so the entries added by the opening show up in the second
  // comparison without another lookup.
  expect([el.hidden, life]).toEqual([true, ["render"]]);
  globalEvent.emit("navigate", "home/second");
  await pass(500);
  expect([el.hidden, life]).toEqual([false, ["render", "open", "afterTransition"]]);
});
