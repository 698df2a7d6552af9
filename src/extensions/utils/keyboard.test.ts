/*
 * Runs the keyboard utility against a simulated phone, whose keyboard goes up and down as the
 * tests focus it or move it. Each test shows a fresh page, acts on the phone or window, and reads
 * the `--keyboard` style property, the phone's state or the buttons tapped. The utility, the
 * window and the device are shared, so tests put back what they change. The clock is faked before
 * the page is shown, since the page's age is measured with it.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { installShell } from "../../../simulator/phone/inProcess";
import { World } from "../../../simulator/world";
import { device } from "../../runtime/device";
import { globalEvent } from "../../runtime/globalEvent";
import { applicationSandbox } from "../../runtime/sandbox";
import { manager, type Page, shown, type ViewEntry } from "../../runtime/screens";
import { keyboard } from "./keyboard";

const world = new World();
const { phone } = world;
phone.hardwareKeyboard = false;

// The document keeps its listeners, so there is one keyboard for all tests.
installShell(phone);
const sandbox = applicationSandbox(device);
keyboard.initialize({ sandbox });
const { util } = sandbox;

let page: HTMLElement;

function show(markup: string, options: Partial<Page> = {}): void {
  page = document.createElement("div");
  page.append(document.createRange().createContextualFragment(markup));
  document.body.replaceChildren(page);
  const entry = { path: "vantrel_wireless", view: { el: page, ...options } } as unknown as ViewEntry;
  manager.set("vantrel_wireless", entry);
  shown.path = "vantrel_wireless";
  // This event starts the page's age, against which an Enter is checked.
  globalEvent.emit("pageChange", "vantrel_wireless", entry, entry);
}

/**
 * Empty when the keyboard covers nothing, because the property is then removed rather than set to
 * zero.
 */
const taken = () => document.documentElement.style.getPropertyValue("--keyboard");
const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);

beforeEach(() => {
  vi.useFakeTimers();
  show('<section class="content"><input></section>');
});
afterEach(() => {
  phone.moveKeyboard(0);
  vi.useRealTimers();
});

// Each call first clears the pending timer. A second `hide` at 500 ms therefore counts its 1000 ms
// anew and ends at 1500, while `forceHide` at 500 ms waits no longer. After `stop` or `show` no
// timer is left, which the table writes as infinity.
test.each<[("hide" | "forceHide" | "stop" | "show")[], number]>([
  [["hide"], 1000],
  [["forceHide"], 0],
  [["hide", "hide"], 1500],
  [["hide", "forceHide"], 500],
  [["hide", "stop"], Number.POSITIVE_INFINITY],
  [["hide", "show"], Number.POSITIVE_INFINITY],
])("after %j, half a second apart, the keyboard goes down at %d ms", async (calls, expected) => {
  phone.focus(true);
  let downAt = Number.POSITIVE_INFINITY;
  const begin = Date.now();
  const stop = phone.events.on("keyboard", () => {
    downAt = Date.now() - begin;
  });
  for (const [index, call] of calls.entries()) {
    if (index > 0) await pass(500);
    util.keyboard[call]();
  }
  await pass(3000);
  stop();
  expect(downAt).toBe(expected);
  expect(util.keyboard.isVisible()).toBe(expected > 3000);
});

// `hide` starts its timer only while the keyboard is up. Called before that, it leaves nothing
// behind that could close the keyboard opened next.
test("a pending hide leaves a keyboard alone that is down already", async () => {
  util.keyboard.hide();
  phone.focus(true);
  await pass(5000);
  expect(phone.keyboard).toBe(300);
});

test("the page gives its room to the keyboard and gets it back", () => {
  const heard: unknown[] = [];
  const stops = [
    globalEvent.on("keyboardshow", (event) => heard.push(event)),
    globalEvent.on("keyboardhide", (...args) => heard.push(args)),
  ];
  phone.focus(true);
  expect([taken(), util.keyboard.keyboardSize]).toEqual(["300px", 300]);
  phone.focus(false);
  expect([taken(), util.keyboard.keyboardSize]).toEqual(["", undefined]);
  expect(heard).toEqual([{ height: 300 }, []]);
  for (const stop of stops) stop();
});

test.each(["before", "after"])(
  "a window that gets lower %s the keyboard's word gives no room twice",
  (order) => {
    const { innerHeight } = window;
    const resize = (height: number) => {
      window.innerHeight = height;
      dispatchEvent(new Event("resize"));
    };
    // The focus comes first, as on a phone: it records the window's full height while the keyboard
    // is still down.
    page.querySelector("input")?.focus();
    const steps = [() => resize(innerHeight - 280), () => phone.focus(true)];
    for (const step of order === "before" ? steps : steps.reverse()) step();
    // The window gave up 280 of the 300 pixels itself, so the page has to give only the other 20.
    // Both the resize and the keyboard's event work this out anew, so their order does not matter.
    expect(taken()).toBe("20px");
    phone.focus(false);
    resize(innerHeight);
    phone.focus(true);
    expect(taken()).toBe("300px");
  },
);

test.each([false, true])(
  "turned while one types, a tablet whose window gets lower (%s) has all its room",
  (resizes) => {
    const { innerWidth, innerHeight } = window;
    const turn = (width: number, height: number, keyboard: number) => {
      Object.assign(window, { innerWidth: width, innerHeight: resizes ? height - keyboard : height });
      dispatchEvent(new Event("resize"));
      phone.moveKeyboard(keyboard);
    };
    page.querySelector("input")?.focus();
    turn(innerWidth, innerHeight, 400);
    // The changed width tells that the device was turned, and the old width becomes the new full
    // height. A window that shrinks by the keyboard's 300 pixels then leaves 300 - 300 = 0 to make
    // room for; one that keeps its height leaves all 300.
    turn(innerHeight, innerWidth, 300);
    expect(taken()).toBe(resizes ? "" : "300px");
    turn(innerWidth, innerHeight, 400);
    expect(taken()).toBe(resizes ? "" : "400px");
    // Gives the window its first size back and puts the keyboard down, for the tests that follow.
    turn(innerWidth, innerHeight, 0);
  },
);

const setupPage = '<section class="nodeContent"><input></section>';
const resizedSetupPage = '<section class="nodeContent keepKeyboardHeight"><input></section>';

// A page can refuse the room with a flag, or with a function that is asked each time the keyboard
// opens. On iOS a `nodeContent` section gets none either, unless it also has `keepKeyboardHeight`.
test.each<[string, "android" | "ios", string, Partial<Page>, string]>([
  ["a page that keeps its size", "android", "", { keyboardOpts: { dontResizeView: true } }, ""],
  [
    "a page that decides each time",
    "android",
    "",
    { keyboardOpts: { dontResizeView: () => false } },
    "300px",
  ],
  ["a setup page on Android", "android", setupPage, {}, "300px"],
  ["a setup page on an iPhone", "ios", setupPage, {}, ""],
  ["a setup page on an iPhone that asks for it", "ios", resizedSetupPage, {}, "300px"],
])("%s", (_, os, markup, options, expected) => {
  Object.assign(device, { os });
  show(markup, options);
  phone.focus(true);
  expect(taken()).toBe(expected);
  Object.assign(device, { os: "android" });
});

test("a field below the keyboard's edge is scrolled into view in twenty frames", async () => {
  const content = page.querySelector("section") as HTMLElement;
  const field = page.querySelector("input") as HTMLElement;
  // The container to scroll is the nearest ancestor whose computed `overflowY` is auto or scroll,
  // so the section needs this style to be found.
  content.style.overflowY = "auto";
  const place = (bottom: number) => ({ bottom }) as DOMRect;
  vi.spyOn(content, "getBoundingClientRect").mockReturnValue(place(400));
  const below = vi.spyOn(field, "getBoundingClientRect").mockReturnValue(place(400));
  field.focus();
  phone.focus(true);
  await pass(1000);
  // Both lower edges are at 400. Only the margin of 16 is lacking, and that alone does not start a
  // scroll.
  expect(content.scrollTop).toBe(0);

  phone.focus(false);
  // Now 484 + 16 - 400 = 100 pixels are to be scrolled. After 160 ms about ten of the twenty
  // frames have run, and the curve is near its middle, at 50.
  below.mockReturnValue(place(484));
  phone.focus(true);
  await pass(160);
  expect(content.scrollTop).toBeGreaterThan(10);
  expect(content.scrollTop).toBeLessThan(90);
  await pass(500);
  expect(content.scrollTop).toBe(100);
});

// A page needs a `save` or `btnSubmit` button for Enter to do anything, even if it has its own
// `onEnterKey`, which then runs in place of the tap. The ages 999 and 1000 stand on either side of
// the limit: an Enter exactly 1000 ms after the page came already counts.
test.each<[string, string, Partial<Page>, number, string[]]>([
  ["taps save", '<input><a class="btnSubmit"></a><a class="save"></a>', {}, 1000, ["save"]],
  ["else taps btnSubmit", '<input><a class="btnSubmit"></a>', {}, 1000, ["btnSubmit"]],
  ["does nothing without either", "<input>", { onEnterKey: () => taps.push("own") }, 1000, []],
  [
    "runs the page's own",
    '<input><a class="save"></a>',
    { onEnterKey: () => taps.push("own") },
    1000,
    ["own"],
  ],
  ["does nothing on a page that has just come", '<input><a class="save"></a>', {}, 999, []],
  ["makes a line in a text area", '<textarea></textarea><a class="save"></a>', {}, 1000, []],
])("Enter %s", async (_, markup, options, age, expected) => {
  taps.length = 0;
  show(`<form>${markup}</form>`, options);
  page.addEventListener("click", ({ target }) => taps.push((target as HTMLElement).className));
  await pass(age);
  const key = new KeyboardEvent("keydown", { key: "Enter", bubbles: true, cancelable: true });
  page.querySelector("input, textarea")?.dispatchEvent(key);
  expect(taps).toEqual(expected);
  // A keydown made by a script submits no form, so the submission is sent separately. It must
  // bubble, as the listener that prevents it sits on the document.
  const submission = new Event("submit", { bubbles: true, cancelable: true });
  page.querySelector("form")?.dispatchEvent(submission);
  expect(submission.defaultPrevented).toBe(true);
});
/**
 * The table above uses this only inside callbacks, which run after the whole module has been
 * evaluated.
 */
const taps: string[] = [];
