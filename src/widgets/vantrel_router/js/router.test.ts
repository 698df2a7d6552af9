/*
 * Drives the router through navigate events, steps back and simulated answers of the iOS host,
 * then checks which screen shows, what each screen has lived through and what the history holds.
 * Without window.Bridge a navigation opens its screen directly; with it, the router asks the host
 * first and opens the screen on the navigateFromNative event. Time is fake throughout, so slow
 * widgets and late answers are placed to the millisecond.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { quietSandbox } from "../../../extensions/testing";
import { uiInterface } from "../../../extensions/uiInterface";
import { globalEvent } from "../../../runtime/globalEvent";
import type { ScreenPath } from "../../../runtime/screenPaths";
import { type NavigationOptions, shown } from "../../../runtime/screens";
import { sleep } from "../../../runtime/sleep";
import { session } from "../../../runtime/store";
import { forget, screenAt, startTestRouter, widget } from "./testing";

beforeEach(() => void vi.useFakeTimers());
// A Bridge left behind would make the next test wait for a host that never answers.
afterEach(() => {
  vi.useRealTimers();
  forget();
  delete window.Bridge;
});

/**
 * 350 ms are enough for a widget that loads at once to be opened and the screen before it to be
 * closed.
 */
const go = async (path: string, options?: NavigationOptions) => {
  globalEvent.emit("navigate", path, options);
  await vi.advanceTimersByTimeAsync(350);
};

/** The iOS host answers a navigation. */
const answer = async (path: string) => {
  // An answer carries nothing but the path, so options and the direction of a step must be
  // remembered by the router.
  document.dispatchEvent(Object.assign(new Event("navigateFromNative"), { path }));
  await vi.advanceTimersByTimeAsync(350);
};

const home = { "/widgets/home/main.ts": widget({ index: {}, second: { viewType: "internalPage" } }) };

test("the next screen opens before the last one closes, and the way back is kept", async () => {
  const { sandbox } = startTestRouter(home);
  await go("home");
  await go("home/second", { name: "a" });
  expect(screenAt("home").life).toEqual(["render", "open", "close"]);
  expect(screenAt("home/second").life).toEqual(["render", "open", "afterTransition"]);
  expect(screenAt("home").el.hidden).toBe(true);
  // The stack holds the screens behind the one on display, not that one itself, so it is empty
  // again after the step back.
  expect(sandbox.history.getStack()).toEqual(["home"]);

  sandbox.history.back();
  await vi.advanceTimersByTimeAsync(350);
  expect(shown.path).toBe("home");
  expect(screenAt("home").fromBackButton).toBe(true);
  expect(sandbox.history.getStack()).toEqual([]);
});

// A bare widget name, the same with page/ in front and the explicit index all mean one screen.
// Each call hands its options to onReload and adds nothing to the stack.
test("the path on display is reloaded in each of its forms, and leaves no trace", async () => {
  const { sandbox } = startTestRouter(home);
  await go("home");
  const reloads: unknown[] = [];
  screenAt("home").onReload = (options) => reloads.push(options);
  await go("home", { a: 1 });
  await go("page/home", { b: 2 });
  await go("home/index", { c: 3 });
  expect(reloads).toEqual([{ a: 1 }, { b: 2 }, { c: 3 }]);
  expect(sandbox.history.getStack()).toEqual([]);
});

// The counts add up over the test, starting from the first draw. With "always" it goes 1, 2 on the
// way forward, 3 on the way back; with "back" the forward visit leaves it at 1.
test.each([
  { when: "forward", afterForward: 2, afterBack: 2 },
  { when: "back", afterForward: 1, afterBack: 2 },
  { when: "always", afterForward: 2, afterBack: 3 },
  { when: undefined, afterForward: 1, afterBack: 1 },
] as const)("a screen that is drawn anew $when", async ({ when, afterForward, afterBack }) => {
  const { sandbox } = startTestRouter(home);
  const draws = () => screenAt("home/second").life.filter((step) => step === "render").length;
  await go("home/second", { id: 1 });
  // Set after the first opening, since the screen object exists only from then on; it governs the
  // later visits.
  screenAt("home/second").shouldReinitialize = when;
  await go("home");
  await vi.advanceTimersByTimeAsync(500);
  await go("home/second", { id: 2 });
  expect(draws()).toBe(afterForward);
  expect(screenAt("home/second").options["id"]).toBe(2);

  await go("home");
  sandbox.history.back("home/second" as ScreenPath);
  await vi.advanceTimersByTimeAsync(350);
  expect(draws()).toBe(afterBack);
  // A step back finds the screen with what it was opened with last.
  expect(screenAt("home/second").options["id"]).toBe(2);
});

// A popup leaves the element beneath it open and visible. Only when the user goes from the popup
// to an ordinary screen is the one beneath closed and hidden as well.
test("under a popup the screen stays open, until the user goes on to a third one", async () => {
  const views = { index: {}, popup: { viewType: "internalPopup" as const }, third: {} };
  const { sandbox } = startTestRouter({ "/widgets/home/main.ts": widget(views) });
  await go("home");
  await go("home/popup");
  expect([screenAt("home").isOpen, screenAt("home").el.hidden]).toEqual([true, false]);
  sandbox.history.back();
  await vi.advanceTimersByTimeAsync(500);
  // No close stands between the two opens: the step back opens the screen again although the popup
  // had never closed it.
  expect(screenAt("home").life).toEqual(["render", "open", "open", "afterTransition"]);
  expect(screenAt("home/popup").isOpen).toBe(false);

  await go("home/popup");
  await go("home/third");
  expect([screenAt("home").isOpen, screenAt("home").el.hidden]).toEqual([false, true]);
});

test("a widget that comes late does not pull the user away from a newer screen", async () => {
  let arrive = () => {};
  const late = new Promise<void>((resolve) => {
    arrive = resolve;
  });
  // The widget's module stays pending until arrive is called, so home is still on display after
  // the navigation to late.
  startTestRouter({ ...home, "/widgets/late/main.ts": () => late.then(widget({ index: {} })) });
  await go("home");
  await go("late", { from: "late" });
  expect(shown.path).toBe("home");
  await go("home/second");
  arrive();
  await vi.advanceTimersByTimeAsync(50);
  expect(shown.path).toBe("home/second");
});

// The delays lie on both sides of the 300 ms after which the spinner appears. The back key during
// a load only drops the pending navigation: the user stays on home/second and the stack keeps
// home, rather than going one screen further back.
test.each([
  { second: "another screen", after: 100, path: "home/third", stack: ["home", "home/second"] },
  { second: "another screen", after: 1000, path: "home/third", stack: ["home", "home/second"] },
  { second: "the back key", after: 100, path: "home/second", stack: ["home"] },
])("a navigation overtaken by $second after $after ms leaves nothing behind", async (overtake) => {
  const slow = () => new Promise((resolve) => setTimeout(resolve, 5000)).then(widget({ index: {} }));
  // The real uiInterface is needed because the test looks for its spinner in the document.
  const sandbox = quietSandbox({ uiInterface });
  const modules = {
    "/widgets/home/main.ts": widget({ index: {}, second: {}, third: {} }),
    "/widgets/slow/main.ts": slow,
  };
  startTestRouter(modules, sandbox);
  await go("home");
  await go("home/second");
  globalEvent.emit("navigate", "slow");
  await vi.advanceTimersByTimeAsync(overtake.after);
  const spinner = () => document.querySelector(".waitDialog:not(.leaving)");
  expect(spinner() !== null).toBe(overtake.after > 300);

  if (overtake.second === "the back key") sandbox.history.back();
  else globalEvent.emit("navigate", "home/third");
  await vi.advanceTimersByTimeAsync(400);
  expect(spinner()).toBeNull();
  // The slow module arrives within this span, when its navigation has long been given up; it may
  // change neither screen, stack nor spinner.
  await vi.advanceTimersByTimeAsync(5000);
  expect([shown.path, sandbox.history.getStack(), spinner()]).toEqual([overtake.path, overtake.stack, null]);
});

// A failed load must not be remembered: the loader is asked again on the second try, and by then
// it succeeds. The failed target never enters the history either.
test("a widget that does not load is said so, the screen stays, and the next try works", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  let isBroken = true;
  const alert = vi.fn();
  const flaky = () => (isBroken ? Promise.reject(new Error("offline")) : widget({ index: {} })());
  const sandbox = quietSandbox({ dialog: { alert } });
  startTestRouter({ ...home, "/widgets/flaky/main.ts": flaky }, sandbox);
  await go("home");
  await go("flaky");
  expect(alert).toHaveBeenCalledOnce();
  expect(shown.path).toBe("home");
  expect(sandbox.history.getStack()).toEqual([]);
  isBroken = false;
  await go("flaky");
  expect(shown.path).toBe("flaky");
});

// The second load never settles, so only a time limit of the router, reached within the 30 s, can
// release the screen. In the third case no such time passes, which shows that the new navigation
// itself releases it, even though it leads to the screen already on display.
test.each([
  { ending: "fails", load: () => sleep(1000).then(() => Promise.reject(new Error("offline"))) },
  { ending: "takes too long", load: () => new Promise<never>(() => {}) },
  { ending: "is overtaken", load: () => new Promise<never>(() => {}), overtake: "home" },
])("a screen takes no taps while the next one loads, and does again when that $ending", async (test) => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  startTestRouter({ ...home, "/widgets/next/main.ts": test.load }, quietSandbox({ dialog: { alert() {} } }));
  await go("home");
  const taps = vi.fn();
  const { el } = screenAt("home");
  el.addEventListener("click", taps);
  await go("next");
  // click() reaches the element whatever lies on top of it, so a mere cover would not pass this
  // test.
  el.click();
  expect(taps).not.toHaveBeenCalled();
  if (test.overtake) await go(test.overtake);
  else await vi.advanceTimersByTimeAsync(30_000);
  el.click();
  expect(taps).toHaveBeenCalledOnce();
});

// The flag isNativeView stands for a screen of the host in front. Without it, a navigation to the
// path on display is a plain reload and the host is not asked; with it, the same navigation has to
// go through the host.
test("a screen behind one of the host's own comes back through the host, and opens afresh", async () => {
  const asked: unknown[] = [];
  window.Bridge = { navigateNativeView: ({ path }: { path: string }) => asked.push(path) } as never;
  const { sandbox } = startTestRouter(home);
  const answer = async () => {
    document.dispatchEvent(Object.assign(new Event("navigateFromNative"), { path: "page/home" }));
    await vi.advanceTimersByTimeAsync(350);
  };
  await answer();
  await go("home");
  expect(asked).toEqual([]);
  session.set("isNativeView", "true");
  await go("home", { methodToCall: "update" });
  expect(asked).toEqual(["page/home"]);
  const update = vi.fn();
  // The method is added only after the navigation was asked for, so the call can come only from
  // handling the answer.
  screenAt("home").callable = { update };
  await answer();
  expect(update).toHaveBeenCalledOnce();
  expect(screenAt("home").life).toEqual(["render", "open", "close", "open"]);
  expect(sandbox.history.getStack()).toEqual([]);
});

// The answer comes after more than a second, when taps are no longer held back. The router must
// still know that this was a step back: taken as a forward one, it would draw home anew because of
// shouldReinitialize, and the life would show a second render.
test("a slow answer of the iOS host to a step back still finds the screen as it was", async () => {
  window.Bridge = { navigateNativeView() {} } as never;
  const { sandbox } = startTestRouter(home);
  await go("home", { id: 7 });
  await answer("page/home");
  screenAt("home").shouldReinitialize = "forward";
  await go("home/second");
  await answer("page/home/second");
  sandbox.history.back();
  await vi.advanceTimersByTimeAsync(1000);
  await answer("page/home");
  expect(shown.path).toBe("home");
  expect(screenAt("home").options).toMatchObject({ id: 7 });
  expect(screenAt("home").life).toEqual(["render", "open", "close", "open", "afterTransition"]);
});

// The second answer names a screen that is already open. It must neither open it again nor replace
// its options with the empty set that an answer brings.
test("two taps on one link while the iOS host is slow open its screen once, with its options", async () => {
  window.Bridge = { navigateNativeView() {} } as never;
  startTestRouter(home);
  await go("home");
  await answer("page/home");
  for (let taps = 0; taps < 2; taps++) await go("home/second", { id: 7 });
  for (let answers = 0; answers < 2; answers++) await answer("page/home/second");
  expect(screenAt("home/second").options).toMatchObject({ id: 7 });
  expect(screenAt("home/second").life).toEqual(["render", "open", "afterTransition"]);
});

// The first answer belongs to a navigation that a newer one has replaced. As nothing was opened
// before, the path on display is still empty after it.
test("a slow answer of the iOS host opens nothing once the user has gone on", async () => {
  window.Bridge = { navigateNativeView() {} } as never;
  startTestRouter(home);
  await go("home/second", { id: 7 });
  await go("home", { id: 8 });
  await answer("page/home/second");
  expect(shown.path).toBe("");
  await answer("page/home");
  expect(screenAt("home").options).toMatchObject({ id: 8 });
});

// Unlike a tap on another link, a repeated tap on the same one must not make the outstanding
// answer worthless: one answer is enough for the two taps.
test("a link whose first tap the iOS host has not answered opens with the next tap", async () => {
  window.Bridge = { navigateNativeView() {} } as never;
  startTestRouter(home);
  await go("home/second", { id: 7 });
  await go("home/second", { id: 7 });
  await answer("page/home/second");
  expect(screenAt("home/second").options).toMatchObject({ id: 7 });
});

// The blocker goes with the answer, or else by itself. It still stands 350 ms after the navigation
// and is gone at 1350 ms, so the limit lies between the two.
test("taps wait for the answer of the iOS host, but not for ever", async () => {
  window.Bridge = { navigateNativeView() {} } as never;
  startTestRouter(home);
  const isBlocked = () => document.querySelector("body > .blocker") !== null;
  await go("home");
  expect(isBlocked()).toBe(true);
  await answer("page/home");
  expect(isBlocked()).toBe(false);
  await go("home/second");
  expect(isBlocked()).toBe(true);
  await vi.advanceTimersByTimeAsync(1000);
  expect(isBlocked()).toBe(false);
});

// Here both answers arrive, in the order of the navigations. What counts is the end: the second
// path with its own options, not those of the first.
test("two navigations behind a screen of the iOS host end on the second one, with its options", async () => {
  window.Bridge = { navigateNativeView() {} } as never;
  startTestRouter(home);
  session.set("isNativeView", "true");
  await go("home/second", { id: 7 });
  await go("home", { id: 8 });
  await answer("page/home/second");
  await answer("page/home");
  expect(shown.path).toBe("home");
  expect(screenAt("home").options).toMatchObject({ id: 8 });
});

test("under the iOS host the host decides, and only a listed method can be called", async () => {
  const asked: unknown[] = [];
  window.Bridge = { navigateNativeView: (navigation: unknown) => asked.push(navigation) } as never;
  startTestRouter(home);
  globalEvent.emit("navigate", "home", { id: 7 });
  // The host is asked at once, before any time has passed, and gets empty options. The id stays
  // with the router until the answer comes.
  expect(asked).toEqual([{ path: "page/home", fromBackButton: false, options: {} }]);
  expect(shown.path).toBe("");

  session.set("isNativeView", "true");
  // The host may also open a screen that nobody asked for, and its answer ends the time of the
  // native screen, so the flag falls back to false.
  await answer("page/home/second");
  expect([shown.path, session.get("isNativeView")]).toEqual(["home/second", "false"]);
  const called: unknown[] = [];
  // What follows the screen in the path is a method and its argument: showNews gets "today". The
  // name close is not in callable and so does nothing, which is why the screen is still open at
  // the end. The answers for page/home in between make each visit a new opening.
  screenAt("home/second").callable = { showNews: (properties) => called.push(properties) };
  await answer("page/home");
  await answer("page/home/second/close");
  await answer("page/home");
  await answer("page/home/second/showNews/today");
  expect(called).toEqual(["today"]);
  expect(screenAt("home/second").isOpen).toBe(true);

  const refused = vi.spyOn(console, "error").mockReturnValue();
  // Encoding keeps the slashes of the address inside one segment of the path. The host name merely
  // begins like a familiar one, so it has to be judged by its end. The refusal is logged with the
  // origin alone, without the path.
  await answer(`externalPage/${encodeURIComponent("https://www.vantrel.example.evil.example/")}`);
  expect(refused.mock.calls).toEqual([[expect.any(String), "https://www.vantrel.example.evil.example"]]);
});
