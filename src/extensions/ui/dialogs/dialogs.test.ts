/*
 * Drives the dialogs as a user would: it opens them, taps elements found by selector, presses the
 * back key and moves a fake clock, then compares what is on screen with the callbacks that ran.
 * The table tests share `opened`, which builds a dialog by its name and keeps a log of its
 * callbacks. Tests may leave dialogs open, because the body is emptied after each one.
 */
import { afterEach, beforeAll, beforeEach, describe, expect, test, vi } from "vitest";
import { backButtonController } from "../../../libs/backButtonController";
import { pressBack } from "../../../runtime/backButton";
import { globalEvent } from "../../../runtime/globalEvent";
import { Alert } from "./alert";
import { ButtonsSheet } from "./buttonsSheet";
import type { Dialog, DialogOptions } from "./dialog";
import { dialog } from "./dialogs";
import { Feedback } from "./feedback";
import { Homekit } from "./homekit";
import { Modal } from "./modal";
import { Popup } from "./popup";
import { Progress } from "./progress";
import { Share } from "./share";
import { Timer } from "./timer";
import { WaitDialog } from "./waitDialog";

const buttonLabels = { cancel: "Cancel", confirm: "OK" };
/**
 * The constructors take different options, so the cast is what lets the tables treat them alike.
 */
const kinds: Record<string, new (options: DialogOptions) => Dialog> = {
  Alert,
  Progress,
  Timer,
  ButtonsSheet,
  Homekit,
  Wait: WaitDialog,
  Share,
  Popup,
  Modal,
  Feedback,
} as never;

/**
 * A dialog that is still fading would count too. Expecting zero right after a tap therefore relies
 * on closed dialogs being removed at once.
 */
const onScreen = () => document.querySelectorAll("dialog").length;
/**
 * Clicks the first match in document order and does nothing without one. A confirm tap on a
 * ButtonsSheet, whose list has no such button, thus leaves it open.
 */
const tap = (selector: string) => document.querySelector<HTMLElement>(selector)?.click();

function back(): void {
  pressBack();
  // Fires the timers that are due now without moving the clock, so work put off with no delay is
  // done before the test looks.
  vi.advanceTimersByTime(0);
}

beforeAll(() => backButtonController.listen());
beforeEach(() => {
  vi.useFakeTimers();
  // Keeps the log line that `open` writes out of the test output.
  vi.spyOn(console, "info").mockReturnValue();
});
// This removes the elements without ending their layers. `settle` drops layers whose element is
// disconnected, so they leave the stack when the next dialog shows.
afterEach(() => document.body.replaceChildren());

/** Opens a dialog whose callbacks note their name and whether the dialog was still there. */
function opened(kind: string, options: DialogOptions = {}) {
  const calls: string[] = [];
  // Looks at the screen at the moment of the call. An Alert ends its layer before `cancelCallback`
  // and notes "cancel after"; a Share has `cancelsFirst` and notes "cancel before".
  const note = (name: string) => () => void calls.push(`${name} ${onScreen() ? "before" : "after"}`);
  const Kind = kinds[kind] as (typeof kinds)[string];
  const shown = new Kind({
    title: kind,
    buttonLabels,
    cancelCallback: note("cancel"),
    confirmCallback: note("confirm"),
    ...options,
  });
  shown.open();
  // Only the finished state is of use to the tables that tap buttons. In the replacement table
  // this also runs on a wait dialog that was refused and never opened. The back key test for a
  // waiting screen builds its own dialog to skip this step.
  if (shown instanceof WaitDialog) shown.finish();
  return { shown, calls };
}

/** Callback, and whether it runs before or after the dialog has left the screen. */
test.each([
  ["Alert", "cancel after", "confirm after"],
  ["Progress", "cancel after", "confirm after"],
  ["Homekit", "cancel after", "confirm after"],
  ["Timer", "cancel after", undefined],
  ["ButtonsSheet", "cancel after", undefined],
  ["Share", "cancel before", undefined],
  ["Popup", "cancel before", "confirm after"],
  ["Modal", "cancel before", "confirm after"],
  ["Feedback", "cancel before", "confirm before"],
  ["Wait", "cancel before", "cancel before, confirm after"],
])("%s: cancelled gives '%s', confirmed '%s'", (kind, cancelled, confirmed) => {
  const first = opened(kind);
  tap(".cancel");
  expect(first.calls.join()).toBe(cancelled);
  expect(onScreen()).toBe(0);

  const second = opened(kind);
  tap(".confirm");
  // An undefined entry means that the confirm tap has no effect: no callback runs and the dialog
  // stays open.
  expect(second.calls.join(", ")).toBe(confirmed ?? "");
  expect(second.shown.isOpen).toBe(confirmed === undefined);
});

// The family decides. Alert and Wait share `smartPopup`, so a Wait gives way to the Alert, while
// an Alert takes the Wait away. A Modal carries the class `smartPopup` but has the family
// `modalPopup`: a Progress removes it, yet a Modal opened over an Alert leaves the Alert there.
test.each([
  // The dialog on screen, the one that opens, and what is on screen then.
  ["Alert", "Alert", "new"],
  ["Wait", "Alert", "new"],
  ["Share", "Homekit", "new"],
  ["Modal", "Progress", "new"],
  ["Popup", "Alert", "both"],
  ["Feedback", "Alert", "both"],
  ["Popup", "Popup", "new"],
  ["Alert", "Popup", "both"],
  ["Modal", "Modal", "new"],
  ["Alert", "Modal", "both"],
  ["Alert", "Wait", "old"],
  ["Wait", "Wait", "old"],
  ["Alert", "Share", "old"],
  ["Popup", "Wait", "both"],
  ["Alert", "Feedback", "both"],
])("%s, then %s: %s on screen, and nobody's callback runs", (before, after, expected) => {
  const old = opened(before);
  const next = opened(after);
  // "new" means that the old one is gone, "old" that the next one did not open, and "both" that
  // neither happened.
  expect([old.shown.isOpen, next.shown.isOpen]).toEqual([expected !== "new", expected !== "old"]);
  expect([...old.calls, ...next.calls]).toEqual([]);
});

describe("the back key", () => {
  const onScreenBelow = vi.fn();
  beforeEach(() => {
    onScreenBelow.mockClear();
    // Stands for the screen beneath. It is always shown, so it gets the key as soon as no dialog
    // claims it.
    backButtonController.add({ key: "screen", callback: onScreenBelow, isShown: () => true });
  });

  // Without a `.cancel` element `back` returns undefined and the layer registers an empty action,
  // so the key is swallowed: that is the Alert with only a confirm label. Homekit overrides `back`
  // and cancels even without a cancel label.
  test.each([
    ["Alert", buttonLabels, "cancel after"],
    ["Alert", { confirm: "OK" }, ""],
    ["Share", {}, "cancel before"],
    ["Homekit", { confirm: "OK" }, "cancel after"],
    ["Popup", {}, ""],
    ["Feedback", buttonLabels, "cancel before"],
  ])("%s with %j: callbacks '%s', and the screen beneath stays", (kind, labels, calls) => {
    const { calls: seen } = opened(kind, { buttonLabels: labels });
    back();
    expect(seen.join()).toBe(calls);
    expect(onScreenBelow).not.toHaveBeenCalled();
  });

  test("never leaves a screen that waits", () => {
    new WaitDialog({ title: "Saving" }).open();
    back();
    // The second press shows that the first has not used up the empty action.
    back();
    expect([onScreen(), onScreenBelow.mock.calls.length]).toEqual([1, 0]);
  });

  test("answers the dialog that a cancel callback opened, then the one beneath", () => {
    const popup = new Popup({ buttonLabels }).open();
    const second = new Alert({ buttonLabels });
    // The Alert ends its layer before its cancel callback, so `second` opens on a stack that holds
    // only the popup. The presses then close this Alert, `second` and the popup in turn, and the
    // fourth reaches the screen.
    new Alert({ buttonLabels, cancelCallback: () => void second.open() }).open();
    back();
    expect(second.isOpen).toBe(true);
    back();
    expect([second.isOpen, popup.isOpen]).toEqual([false, true]);
    back();
    expect([popup.isOpen, onScreenBelow.mock.calls.length]).toEqual([false, 0]);
    back();
    expect(onScreenBelow).toHaveBeenCalledOnce();
  });

  test("with onlyClose it closes without the callback", () => {
    const { shown, calls } = opened("Alert", { onlyClose: true });
    back();
    expect([shown.isOpen, calls]).toEqual([false, []]);
  });
});

test("an auto-close time ends with the showing that it belongs to", () => {
  const hideWebview = vi.fn();
  const cancelCallback = vi.fn();
  const note = new Alert({ title: "Copied", autoClose: 2000, cancelCallback, hideWebview }).open();
  vi.advanceTimersByTime(1500);
  // Ends the first showing at 1500 ms and clears its timer, which was due at 2000. The next
  // showing starts its own, due at 3500.
  note.clear();
  note.open();
  // The clock stands at 3000 ms, past the first due time, and nothing may have closed.
  vi.advanceTimersByTime(1500);
  expect([note.isOpen, cancelCallback.mock.calls.length, hideWebview.mock.calls.length]).toEqual([
    true,
    0,
    0,
  ]);
  vi.advanceTimersByTime(500);
  expect([note.isOpen, cancelCallback.mock.calls.length, hideWebview.mock.calls.length]).toEqual([
    false,
    1,
    1,
  ]);
});

test("a question is answered however it ends", async () => {
  // Not awaited here, since the promise settles only with an answer. The resolver is in place as
  // soon as `alert` returns, so the tap may follow directly.
  const confirmed = dialog.alert({ buttonLabels });
  tap(".confirm");
  const cancelled = dialog.alert({ buttonLabels });
  tap(".cancel");
  const replaced = dialog.alert({ buttonLabels });
  // Replacing ends the old layer without `cancelCallback`, but its end still answers the question
  // with false.
  new Alert().open();
  expect(await Promise.all([confirmed, cancelled, replaced])).toEqual([true, false, false]);
});

test("names stay text", () => {
  const name = "<img src=x onerror=alert(1)> & Co";
  // Covers both ways to the screen: the first drawing and the redraw by `updateOptions`.
  new Alert({ title: name, message: name }).open().updateOptions({ message: `${name}!` });
  const shown = document.querySelector("dialog");
  expect(shown?.querySelector("img")).toBeNull();
  expect([shown?.querySelector("h2")?.textContent, shown?.querySelector(".message")?.textContent]).toEqual([
    name,
    `${name}!`,
  ]);
});

test("a progress dialog opens at its first step, and not again after it was closed", () => {
  const progress = new Progress({ title: "Restarting..." });
  // Nobody has called `open`: the first step is what brings the dialog up.
  progress.update("37.50%");
  const bar = document.querySelector<HTMLElement>(".progressBar");
  expect(bar?.style.getPropertyValue("--progress")).toBe("37.50%");
  progress.clear();
  progress.update("100%");
  expect(onScreen()).toBe(0);
});

test("a timer counts down, then cancels; one that is replaced falls silent", () => {
  const cancelCallback = vi.fn();
  const timer = new Timer({ message: "Press the button", cancelCallback }).open();
  const clock = () => document.querySelector(".time")?.textContent;
  expect(clock()).toBe("2:00");
  timer.start();
  vi.advanceTimersByTime(100);
  expect(clock()).toBe("1:59");
  // 114.7 of 120 seconds have passed and 5.3 remain, shown rounded down as 0:05. The next 5.4
  // seconds go past the end.
  vi.advanceTimersByTime(114_600);
  expect(clock()).toBe("0:05");
  vi.advanceTimersByTime(5400);
  expect([timer.isOpen, cancelCallback.mock.calls.length]).toEqual([false, 1]);

  timer.open();
  timer.start();
  new Alert().open();
  vi.advanceTimersByTime(200_000);
  // The one call is from the first countdown. The second showing was replaced, and its time runs
  // out without another.
  expect(cancelCallback).toHaveBeenCalledOnce();
});

describe("sharing the network", () => {
  const network = (name: string) => ({
    networkName: { label: "Network Name", value: name },
    password: { label: "Password", value: `${name}'s secret` },
  });
  // Holds two radios, so it accounts for two tabs, "5 GHz" and "5 GHz-2".
  const fiveGhzNetwork = { firstRadio: network("five"), secondRadio: network("five-2") };

  // Each network has its own name, so the message tells which one was shared. Tabs are expected
  // only where there is more than one radio to choose from, and without `selectedRadio` the first
  // one counts.
  test.each([
    ["one network", { defaultNetwork: network("home") }, [], "home"],
    [
      "the band asked for",
      { defaultNetwork: network("home"), fiveGhzNetwork, selectedRadio: "RADIO_5GHz_2" },
      ["2.4 GHz", "5 GHz", "5 GHz-2"],
      "five-2",
    ],
    ["no default network", { fiveGhzNetwork }, ["5 GHz", "5 GHz-2"], "five"],
    [
      "the band asked for beside one that is off",
      { fiveGhzNetwork, selectedRadio: "RADIO_5GHz_2" },
      ["5 GHz", "5 GHz-2"],
      "five-2",
    ],
    ["6 GHz alone", { sixGhzNetwork: network("six") }, [], "six"],
  ])("%s", (_, options, tabs, shared) => {
    const share = new Share(options).open();
    expect([...document.querySelectorAll(".radio")].map((tab) => tab.textContent)).toEqual(tabs);
    expect(share.buildMessage().message).toBe(
      `Connect to my Wi-Fi Network: ${shared}\n\nPassword: ${shared}'s secret`,
    );
  });

  test("a tap on a band shares that band; what is copied is the plain name", async () => {
    const copied = vi.fn(async () => {});
    vi.stubGlobal("navigator", { clipboard: { writeText: copied } });
    const share = new Share({
      defaultNetwork: network("A & B"),
      sixGhzNetwork: network("six & seven"),
    }).open();
    tap('[data-radio="RADIO_6GHz"]');
    // The tapped band has to survive a second `open`, or the text copied below would name "A & B".
    share.open();
    tap(".copy");
    // The async variant also lets promises settle, so the dialog that follows the clipboard write
    // is there.
    await vi.advanceTimersByTimeAsync(0);
    expect(copied).toHaveBeenCalledWith(expect.stringContaining("six & seven\n"));
    expect(document.querySelector("h2")?.textContent).toBe("Copied");
    vi.advanceTimersByTime(2000);
    expect(onScreen()).toBe(0);
    vi.unstubAllGlobals();
  });
});

test("a sheet hands over the choice", () => {
  const chosen = vi.fn();
  const cancelCallback = vi.fn();
  const options = [
    { optVal: "name", value: "By name" },
    { optVal: "speed", value: "By speed" },
  ];
  new ButtonsSheet({ options, passSelectedValuetoView: chosen, cancelCallback }).open();
  tap('[data-opt-val="speed"]');
  // The value made the round trip through `data-opt-val`, and a choice does not count as a cancel.
  expect([onScreen(), chosen.mock.calls, cancelCallback.mock.calls]).toEqual([0, [["speed"]], []]);
});

test("feedback counts the letters and hands over the text while the sheet is there", () => {
  const confirmCallback = vi.fn();
  new Feedback({ confirmCallback }).open();
  const area = document.querySelector("textarea") as HTMLTextAreaElement;
  area.value = "Great";
  // The dialog listens on its own element, not on the text box, so the event has to bubble.
  area.dispatchEvent(new Event("input", { bubbles: true }));
  expect(document.querySelector(".input-counter")?.textContent?.trim()).toBe("5/280");
  tap(".confirm");
  expect(confirmCallback).toHaveBeenCalledWith(expect.anything(), "Great");
});

test("agreeing to something on the feedback sheet does not close it", async () => {
  const { html } = await import("lit-html");
  const agreeCallback = vi.fn();
  const sheet = new Feedback({ agreeCallback, message: html`<button class="agree"></button>` }).open();
  tap(".agree");
  // The handler for `.agree` runs its callback and does not call `clear`.
  expect([agreeCallback.mock.calls.length, sheet.isOpen]).toEqual([1, true]);
});

test("a modal's elements lead on, each to all that its classes say", async () => {
  const { html } = await import("lit-html");
  const navigations: unknown[] = [];
  const stop = globalEvent.on("navigate", (...navigation) => void navigations.push(navigation));
  const confirmCallback = vi.fn();
  const logIn = vi.fn();
  const modal = new Modal({
    confirmCallback,
    logIn,
    model: "the model",
    message: html`
      <a class="useRouterPassword"></a><a class="confirm callUs"></a><a class="sendFeedback"></a>
    `,
  }).open();
  tap(".useRouterPassword");
  expect([modal.isOpen, logIn.mock.calls.length]).toEqual([true, 1]);
  // This link carries both `confirm` and `callUs`: one tap runs the confirm callback and also
  // navigates.
  tap(".callUs");
  expect(confirmCallback).toHaveBeenCalledOnce();
  // Confirming has closed the modal, so it must open again before the next link can be tapped.
  modal.open();
  tap(".sendFeedback");
  const report = { issueType: "failureMsg", requestId: expect.any(String), model: "the model" };
  expect(navigations).toEqual([
    ["vantrel_router_admin/chooseRegion"],
    ["vantrel_router_admin/report", report],
  ]);
  stop();
});

test("a rare dialog that is closed while its code still comes does not open", async () => {
  // The dialog's code comes through a real dynamic import, so this test does without the fake
  // clock.
  vi.useRealTimers();
  const sheet = new dialog.ButtonsSheet({ title: "Sort by" });
  const opening = sheet.open();
  // Runs before the import resolves and takes back that one call. The later `open` shows that the
  // sheet remains usable.
  sheet.clear();
  await opening;
  expect(onScreen()).toBe(0);
  const shown = await sheet.open();
  expect([shown.isOpen, onScreen()]).toEqual([true, 1]);
});
