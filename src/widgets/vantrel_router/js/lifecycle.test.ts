/*
 * Checks what Lifecycle refreshes when the app returns from the background, with fake time, a
 * stubbed connection and a small test router. Each test starts with the home screen drawn once,
 * lets some seconds pass between pause and resume, and then counts draws, reads of the router data
 * and sign-in attempts.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { quietSandbox } from "../../../extensions/testing";
import { globalEvent } from "../../../runtime/globalEvent";
import { Failure } from "../../../vrex-js/failure";
import { Lifecycle } from "./lifecycle";
import { forget, screenAt, startTestRouter, widget } from "./testing";

vi.mock("./routerData", () => ({ readRouterData: vi.fn(async () => {}) }));
/**
 * The same stub that Lifecycle calls, since vitest lifts vi.mock above the imports.
 */
const { readRouterData } = await import("./routerData");

/**
 * The fresh token time keeps the sign-in check from renewing anything unless a test sets an old
 * one.
 */
const connectivity = {
  inErrorState: false,
  getCredentials: vi.fn(() => ({ tokenTimestamp: Date.now() })),
  checkRouterSerialNumber: vi.fn(() => true),
  ...Object.fromEntries(
    [
      "stopListenToWiFiChanges",
      "listenToWiFiChanges",
      "onPause",
      "onResume",
      "startListening",
      "failNetworkChanged",
    ]
      .concat("clearAlertUI", "failWanConnection")
      .map((name) => [name, vi.fn()]),
  ),
} as unknown as Record<string, ReturnType<typeof vi.fn>> & { inErrorState: boolean };
const authentication = { loggedIn: "cloud" as string | false, askOnReturn: vi.fn() };

let lifecycle: Lifecycle;

// Fake time has to start first, because the pause, the resume and the token are all dated with
// Date.now. The 400 ms at the end let home be drawn, so draws() begins at 1.
beforeEach(async () => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  authentication.loggedIn = "cloud";
  connectivity.inErrorState = false;
  const sandbox = quietSandbox({ connectivity, authentication });
  startTestRouter({ "/widgets/home/main.ts": widget({ index: {}, other: {} }) }, sandbox);
  lifecycle = new Lifecycle(sandbox);
  lifecycle.listen();
  globalEvent.emit("navigate", "home");
  await vi.advanceTimersByTimeAsync(400);
});
// globalEvent outlives a test, so the listeners of an earlier Lifecycle would otherwise answer the
// events of the next.
afterEach(() => {
  for (const name of [
    "editing",
    "editing:stop",
    "stopOnResumeEvent",
    "onResume",
    "connectivity:clear",
  ] as const) {
    globalEvent.off(name);
  }
  vi.useRealTimers();
  forget();
});

/**
 * onResume is not awaited: it waits on fake timers, which move only in the next line. The 1500 ms
 * cover the 1000 ms it allows for a network change.
 */
const beAway = async (seconds: number) => {
  lifecycle.onPause();
  await vi.advanceTimersByTimeAsync(seconds * 1000);
  void lifecycle.onResume();
  await vi.advanceTimersByTimeAsync(1500);
};
const draws = () => screenAt("home").life.filter((step) => step === "render").length;

// The two limits differ at exactly 120 s: a screen is left alone below it, while router data is
// read only above it.
test.each([
  { seconds: 119, isDrawn: false, isRead: false },
  { seconds: 120, isDrawn: true, isRead: false },
  { seconds: 121, isDrawn: true, isRead: true },
])("after $seconds s away", async ({ seconds, isDrawn, isRead }) => {
  const announced = vi.fn();
  globalEvent.on("onResume", announced);
  await beAway(seconds);
  expect(draws()).toBe(isDrawn ? 2 : 1);
  expect(readRouterData).toHaveBeenCalledTimes(isRead ? 1 : 0);
  expect(announced).toHaveBeenCalledOnce();
});

// The second return comes about 7301 s after the edit (7100 + 1.5 + 200), past the 7200 s, though
// that absence itself is short.
test("a form that is being edited is left alone for two hours", async () => {
  globalEvent.emit("editing");
  await beAway(7100);
  expect(draws()).toBe(1);
  await beAway(200);
  expect(draws()).toBe(2);
});

test("a text that somebody has typed stays until it is saved", async () => {
  const field = document.body.appendChild(document.createElement("input"));
  field.dispatchEvent(new Event("input", { bubbles: true }));
  await beAway(200);
  expect(draws()).toBe(1);
  globalEvent.emit("editing:stop");
  await beAway(200);
  expect(draws()).toBe(2);
});

// In setup, onResume goes straight to the screen check, and 5 s are too short for a draw. After
// stopOnResumeEvent it returns before doing anything, so even 500 s have no effect.
test("a permission dialog during setup draws nothing anew, nor does one that announces itself", async () => {
  lifecycle.isInSetup = true;
  await beAway(5);
  expect(draws()).toBe(1);
  lifecycle.isInSetup = false;
  globalEvent.emit("stopOnResumeEvent", true);
  await beAway(500);
  expect(draws()).toBe(1);
  expect(connectivity["onResume"]).not.toHaveBeenCalled();
});

// A token time of 0 is older than any limit. The lost connection plants a retry 5 s later; that
// one ends signed out, which plants none, so the count stays at 2 through the whole minute.
test("an old cloud session is renewed first; a lost connection is tried again, a refused password never", async () => {
  connectivity["getCredentials"]?.mockReturnValue({ tokenTimestamp: 0 });
  authentication.askOnReturn.mockRejectedValueOnce(new Failure("lost")).mockImplementationOnce(async () => {
    authentication.loggedIn = false;
  });
  await beAway(200);
  expect(connectivity["failWanConnection"]).toHaveBeenCalledOnce();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(authentication.askOnReturn).toHaveBeenCalledTimes(2);
  expect(readRouterData).not.toHaveBeenCalled();
});

// The second pause replaces the current return. When the first request fails at last, its return
// is no longer the current one, so it shows no error and starts no retry.
test("a second return takes the place of the first, which may still wait for an answer", async () => {
  connectivity["getCredentials"]?.mockReturnValue({ tokenTimestamp: 0 });
  let fail = () => {};
  authentication.askOnReturn
    .mockImplementationOnce(() => new Promise((_, reject) => (fail = () => reject(new Failure("lost")))))
    .mockResolvedValueOnce(undefined);
  await beAway(200);
  await beAway(200);
  fail();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(authentication.askOnReturn).toHaveBeenCalledTimes(2);
  expect(connectivity["failWanConnection"]).not.toHaveBeenCalled();
  expect(draws()).toBe(2);
});

// The path has changed by the time the data arrives, so the draw is skipped, but the return is
// still announced to connectivity.
test("a screen that was opened while a slow router was still read anew is not drawn again", async () => {
  let answer = () => {};
  vi.mocked(readRouterData).mockImplementationOnce(() => new Promise((resolve) => (answer = resolve)));
  await beAway(200);
  globalEvent.emit("navigate", "home/other");
  await vi.advanceTimersByTimeAsync(400);
  answer();
  await vi.advanceTimersByTimeAsync(10);
  expect(connectivity["onResume"]).toHaveBeenCalledOnce();
  expect(screenAt("home/other").life).toEqual(["render", "open", "afterTransition"]);
});

// Only the paths are compared, so being back on home counts as never having left. Opening it again
// draws nothing by itself, which makes the second draw that of the return.
test("a screen from before is drawn again although the user has looked at another one meanwhile", async () => {
  let answer = () => {};
  vi.mocked(readRouterData).mockImplementationOnce(() => new Promise((resolve) => (answer = resolve)));
  await beAway(200);
  for (const path of ["home/other", "home"] as const) {
    globalEvent.emit("navigate", path);
    await vi.advanceTimersByTimeAsync(400);
  }
  answer();
  await vi.advanceTimersByTimeAsync(10);
  expect(draws()).toBe(2);
});

// The first clear event arrives while the error state still holds, so the refresh has to start
// waiting anew instead of using up its only listener.
test("while a connection error shows, everything waits for its end", async () => {
  connectivity.inErrorState = true;
  await beAway(200);
  expect(draws()).toBe(1);
  globalEvent.emit("connectivity:clear");
  expect(draws()).toBe(1);
  connectivity.inErrorState = false;
  globalEvent.emit("connectivity:clear");
  await vi.advanceTimersByTimeAsync(10);
  expect(draws()).toBe(2);
});
