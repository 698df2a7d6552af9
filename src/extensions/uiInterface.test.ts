/*
 * Drives the app's one spinner through its public calls and reads the result from the document,
 * where an open spinner is a `dialog.waitDialog`. The `uiInterface` object is shared by all tests,
 * so whatever a test leaves requested would show up in the next. Time is faked: works end, and the
 * spinner returns after a dialog or overlay, only when a test moves the clock.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { Application } from "../runtime/application";
import { device } from "../runtime/device";
import { globalEvent } from "../runtime/globalEvent";
import { applicationSandbox } from "../runtime/sandbox";
import { manager, shown, type ViewEntry } from "../runtime/screens";
import { Alert } from "./ui/dialogs/alert";
import { uiInterface } from "./uiInterface";

const sandbox = applicationSandbox(device);
/**
 * The spinner reads this flag each time it draws, so a test can change it in place. Changing it
 * redraws nothing by itself.
 */
const connectivity = { inErrorState: false };
sandbox.connectivity = connectivity as never;
uiInterface.initialize({ sandbox } as Application);

const spinner = () => document.querySelector("dialog.waitDialog");
const title = () => spinner()?.querySelector("h2")?.textContent;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, "info").mockReturnValue();
});

afterEach(() => {
  uiInterface.hideSpinner();
  connectivity.inErrorState = false;
  shown.path = "";
  document.body.replaceChildren();
});

test("there is one spinner, with the first title", () => {
  uiInterface.showSpinner("Saving...").showSpinner("Loading...");
  expect([document.querySelectorAll("dialog").length, title()]).toEqual([1, "Saving..."]);
  uiInterface.hideSpinner();
  expect(spinner()).toBeNull();
});

// The new request is added before the old one is removed, so the set is never empty in between.
// The open dialog just gets new texts, hence the same element.
test("a replaced spinner never uncovers the screen", () => {
  uiInterface.showSpinner("Signing in...");
  const first = spinner();
  uiInterface.replaceSpinner("Getting router settings...");
  expect([spinner(), title()]).toEqual([first, "Getting router settings..."]);
  uiInterface.hideSpinner();
  expect(spinner()).toBeNull();
});

// Blocks are told apart by object identity: two empty objects are two owners, and lifting one
// leaves the other.
test("a block lasts until its own owner lifts it", () => {
  const [screen, signIn] = [{}, {}];
  uiInterface.blockSpinner(screen);
  uiInterface.blockSpinner(signIn);
  uiInterface.unblockSpinner(signIn);
  uiInterface.showSpinner("blocked");
  expect(spinner()).toBeNull();
  uiInterface.unblockSpinner(screen);
  uiInterface.showSpinner("free");
  expect(title()).toBe("free");
});

test("nothing opens over the offline overlay or over a dialog", () => {
  connectivity.inErrorState = true;
  uiInterface.showSpinner("offline");
  expect(spinner()).toBeNull();
  connectivity.inErrorState = false;

  const alert = new Alert({ title: "Sure?" }).open();
  uiInterface.showSpinner("under the dialog");
  expect([spinner(), alert.isOpen]).toEqual([null, true]);
  // The spinner that the alert kept away still holds the shared request. Until `hideSpinner` drops
  // it, another `showSpinner` returns early, even with the alert gone.
  alert.clear();
  uiInterface.showSpinner("still counts as open");
  expect(spinner()).toBeNull();
  uiInterface.hideSpinner();
  uiInterface.showSpinner("now");
  expect(title()).toBe("now");
});

// Dark icons mean a white header, and there the white theme replaces the `main` class that the
// caller passed. With light icons the caller's class stays.
test.each([
  ["dark", "SetUpSpinner"],
  ["light", "SetUpSpinnerSecure"],
] as const)("on a screen with %s icons in its header it has the theme %s", (colorStyle, theme) => {
  const path = "vantrel_wireless";
  manager.set(path, { path, colorStyle } as ViewEntry);
  shown.path = path;
  uiInterface.showSpinner("Saving...", { classes: { main: "SetUpSpinnerSecure" } });
  expect(spinner()?.classList.contains(theme)).toBe(true);
});

const wait = (time: number) => new Promise<void>((resolve) => setTimeout(resolve, time));

test("the spinner stays until the last work has ended, however it ends and whoever hides theirs", async () => {
  const saving = uiInterface.during("Saving...", async (own) => {
    await wait(1000);
    own.update("Restarting...");
    await wait(1000);
    throw new Error("refused");
  });
  // The work rejects at 2000 ms, while the loop below is still running. The handler has to be
  // there by then, or the rejection would count as unhandled.
  const outcome = saving.catch(String);
  const loading = uiInterface.during("Loading...", () => wait(3000).then(() => 7));
  // This pair adds and removes only the shared request, so the two works keep theirs.
  uiInterface.showSpinner("Other").hideSpinner();
  const titles = [];
  for (let second = 0; second < 4; second++) {
    titles.push(title());
    await vi.advanceTimersByTimeAsync(1000);
  }
  // Read at 0, 1000, 2000 and 3000 ms. The older work has the title until it fails at 2000, then
  // the other one until 3000.
  expect(titles).toEqual(["Saving...", "Restarting...", "Loading...", undefined]);
  expect([await outcome, await loading]).toEqual(["Error: refused", 7]);
});

test("the end of a work leaves the sign-in's spinner up", async () => {
  await uiInterface.during("Checking...", async () => uiInterface.showSpinner("Signing in..."));
  expect(title()).toBe("Signing in...");
});

test("a work's spinner makes way for a dialog and for an overlay, and returns after each", async () => {
  void uiInterface.during("Saving...", () => wait(1000));
  const alert = new Alert({ title: "Sure?" }).open();
  expect(spinner()).toBeNull();
  alert.clear();
  // The redraw after a closed dialog waits for a timeout, so the clock must move before the
  // spinner is back.
  await vi.advanceTimersByTimeAsync(1);
  expect(title()).toBe("Saving...");

  // The flag goes first, because the event only causes a redraw and the redraw reads the flag.
  connectivity.inErrorState = true;
  globalEvent.emit("connectivity:error");
  await vi.advanceTimersByTimeAsync(1);
  expect(spinner()).toBeNull();
  connectivity.inErrorState = false;
  globalEvent.emit("connectivity:clear");
  await vi.advanceTimersByTimeAsync(1);
  expect(title()).toBe("Saving...");
  await vi.advanceTimersByTimeAsync(1000);
  expect(spinner()).toBeNull();
});

// `finish` takes the request out and lets go of the dialog, so the show and hide that follow
// cannot close the check mark. Only its own `autoClose` does.
test("a work's check mark outlasts the work", async () => {
  await uiInterface.during("Removing...", async (own) => own.finish("Removed", { autoClose: 5000 }));
  uiInterface.showSpinner("Saving...").hideSpinner();
  expect([document.querySelectorAll("dialog").length, title()]).toEqual([1, "Removed"]);
  await vi.advanceTimersByTimeAsync(5000);
  expect(spinner()).toBeNull();
});
