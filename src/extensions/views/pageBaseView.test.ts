/*
 * Drives a small concrete screen through opening, taps, the back key and closing, and checks what
 * it hears, reads and sends. open() registers the screen as the shown one before opening it, and
 * navigations are recorded from the global event. Time is faked, so the gaps between taps and the
 * deferred redraws pass only when a test advances the clock.
 */
import { html } from "lit-html";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { backButtonController } from "../../libs/backButtonController";
import { create } from "../../runtime/create";
import { Emitter } from "../../runtime/emitter";
import { globalEvent } from "../../runtime/globalEvent";
import type { ScreenPath } from "../../runtime/screenPaths";
import { manager, shown, type ViewEntry, type ViewType } from "../../runtime/screens";
import { quietSandbox } from "../testing";
import { PageBaseView } from "./pageBaseView";

const navigations: unknown[][] = [];
const news = new Emitter();
backButtonController.listen();

class Screen extends PageBaseView<{ name?: string }> {
  override viewName = "screen";
  /**
   * Counts taps on .count and news alike; a doubled subscription would show as 2.
   */
  heard = 0;
  reads = 0;
  override events = { "tap .count": () => this.heard++ };
  override content = () => html`
    <button class="count">Count</button><button class="row navigate" data-view="next"><i>Next</i></button>
    <button class="helpContain"><span class="noAction">Help</span></button><button class="callUs">Call</button>
    <textarea></textarea><p class="note">Note</p>
  `;
  override listen = () => this.listenTo(news, "news", () => this.heard++);
  override fetch = () => this.reads++;
}

const open = (path: string, viewType: ViewType = "page", services = {}) => {
  const sandbox = quietSandbox(services);
  sandbox.name = "vantrel_x";
  const entry: ViewEntry = { View: Screen, viewType, path: path as ScreenPath, sandbox };
  const page = create(Screen, { entry, sandbox, parentElement: document.body });
  entry.view = page;
  manager.set(path, entry);
  shown.path = path as ScreenPath;
  page.open();
  return page;
};
const tap = (page: Screen, selector: string) => page.$(selector)?.click();
const pressBack = () => {
  document.dispatchEvent(new CustomEvent("backbutton"));
  vi.advanceTimersByTime(1);
};

beforeEach(() => {
  vi.useFakeTimers();
  navigations.length = 0;
  globalEvent.on("navigate", (...navigation) => navigations.push(navigation));
});
afterEach(() => {
  // Views must close before the map is cleared, since the hook reaches them only through it.
  for (const { view } of manager.values()) if ((view as Screen).isOpen) view?.close();
  manager.clear();
  globalEvent.off("navigate");
  globalEvent.off("refreshCache");
  document.body.replaceChildren();
  vi.useRealTimers();
});

test("opened twice, a screen hears everything once; closed, nothing", () => {
  const page = open("vantrel_x");
  page.open();
  news.emit("news");
  expect(page.heard).toBe(1);
  page.close();
  news.emit("news");
  expect(page.heard).toBe(1);
});

// click() moves no focus by itself, so a lost focus comes from the handler on .content, which
// blurs unless the tap landed in a field, label, button or link.
test.each([
  [".note", false],
  ["textarea", true],
  [".count", true],
])("after a tap on %s a field still has the keyboard: %s", (selector, hasFocus) => {
  const page = open("vantrel_x");
  page.$("textarea")?.focus();
  tap(page, selector);
  expect(document.activeElement === page.$("textarea")).toBe(hasFocus);
});

test("a second tap on the same button within half a second is dropped, another button answers", () => {
  const page = open("vantrel_x");
  tap(page, ".count");
  vi.advanceTimersByTime(300);
  tap(page, ".count");
  tap(page, ".callUs");
  expect(page.heard).toBe(1);
  // Now 600 ms after the first tap but only 300 after the dropped one: a dropped tap must not
  // start the half second anew.
  vi.advanceTimersByTime(300);
  tap(page, ".count");
  expect(page.heard).toBe(2);
  expect(navigations).toEqual([["vantrel_router_admin/chooseRegion"]]);
});

test.each([
  { path: "vantrel_x", loggedIn: "local", goes: "vantrel_homescreen" },
  { path: "vantrel_x", loggedIn: false, goes: "vantrel_login" },
  { path: "vantrel_login/login2", loggedIn: false, goes: "vantrel_before" },
  { path: "vantrel_x/inner", viewType: "internalPage" as const, loggedIn: "local", goes: "vantrel_before" },
])("back from $path, signed in: $loggedIn", ({ path, viewType, loggedIn, goes }) => {
  const page = open(path, viewType, { authentication: { loggedIn } });
  // Every row has this history, so the first two show that back can pass over it for the home
  // screen or the login.
  page.sandbox.history.push("vantrel_before");
  pressBack();
  expect(navigations.map(([to]) => to)).toEqual([goes]);
});

test("a screen that a machine drives answers the machine and leaves the back key to it", () => {
  const page = open("vantrel_x");
  page.close();
  const send = vi.fn();
  page.reinitialize({ machine: { service: { send } } });
  page.open();
  tap(page, ".navigate");
  tap(page, ".callUs");
  pressBack();
  // The link's key goes out as it stands, without the widget's name; the back key adds neither an
  // event nor a navigation.
  expect(send.mock.calls).toEqual([["next"], ["HELP"]]);
  expect(navigations).toEqual([]);
});

test("the first tap beside a field only leaves the field", () => {
  const page = open("vantrel_x");
  // An input, since fieldHasFocus() does not count the screen's own textarea.
  const field = document.createElement("input");
  page.el.append(field);
  field.focus();
  tap(page, ".navigate");
  expect(navigations).toEqual([]);
  // Long enough that the next tap is not dropped as a repeat of the first.
  vi.advanceTimersByTime(600);
  tap(page, ".navigate");
  expect(navigations).toEqual([["vantrel_x/next", {}]]);
});

// Opening plus a refresh while shown make one read. Two refreshes while closed lead to a single
// read at the next opening, and the opening after that adds none, so the count ends at 2.
test("a screen that is not shown reads anew when it is opened next, once", () => {
  const page = open("vantrel_x");
  globalEvent.emit("refreshCache");
  expect(page.reads).toBe(1);
  page.close();
  globalEvent.emit("refreshCache");
  globalEvent.emit("refreshCache");
  expect(page.reads).toBe(1);
  page.open();
  page.close();
  page.open();
  expect(page.reads).toBe(2);
});

test("help leads to the screen's own page, to another widget's, or nowhere", () => {
  const page = open("vantrel_x");
  page.helpOptions = { helpOption: "a" };
  page.goToHelp();
  page.outSideHelpInfo = "vantrel_guest_access/helpInfo";
  page.goToHelp();
  // goToHelp() returns early for a link inside .noAction, so this call leaves no third entry
  // below.
  page.goToHelp(page.$(".noAction") ?? undefined);
  expect(navigations).toEqual([
    ["vantrel_x/helpInfo", { helpOption: "a" }],
    ["vantrel_guest_access/helpInfo", { helpOption: "a" }],
  ]);
});

test("banners say what happened until the screen is left", async () => {
  const page = open("vantrel_x");
  page.showFailMsg();
  page.showConfirmationMsg();
  await vi.advanceTimersByTimeAsync(1);
  expect(page.$("[role=alert]")?.textContent).toContain("Your data has not been saved. Please try again.");
  expect(page.$("[role=status]")?.textContent).toContain("Saved");
  // close() takes both banners down itself; the redraw comes later, hence the wait.
  page.close();
  await vi.advanceTimersByTimeAsync(1);
  expect(page.$(".herald")).toBeNull();
});

test("a hold on the device polling and other clean-ups end with each showing of the screen", () => {
  let holds = 0;
  // Returns the release, so `holds` is the number of holds still in force.
  const holdPolling = () => {
    holds++;
    return () => holds--;
  };
  const page = open("vantrel_x", "page", { sharedModels: { devicelist: { holdPolling } } });
  page.close();
  page.holdsPolling = true;
  page.open();
  expect(holds).toBe(1);
  page.close();
  expect(holds).toBe(0);

  // Work that ends after the screen was left
  page.whenClosed(holdPolling());
  // The hold was taken after closing, so whenClosed() must run its release at once; kept for a
  // later close, it would leave the count at 1.
  expect(holds).toBe(0);
});
