/*
 * Drives the heralds by global events and checks the page, the navigation and the messages to the
 * host. Sandbox, page and listeners are set up once and shared by the tests, and the active herald
 * lives in module state, so `afterEach` has to bring everything back to empty. Fake timers stand
 * in for the five seconds of a brief herald.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { Application } from "../../../runtime/application";
import { device } from "../../../runtime/device";
import { globalEvent } from "../../../runtime/globalEvent";
import { applicationSandbox } from "../../../runtime/sandbox";
import { local } from "../../../runtime/store";
import { heralds } from "./heraldsManager";

const sandbox = applicationSandbox(device);
const connectivity = { isNodesRouter: false, isSetup: false, getCredentials: () => ({}) };
sandbox.connectivity = connectivity as never;
// Has to run before the manager is constructed below, since this puts `HeraldsManager` on the
// sandbox.
heralds.initialize({ sandbox } as Application);

const page = document.createElement("div");
page.append(document.createElement("header"), document.createElement("section"));
new sandbox.HeraldsManager({ $: (selector) => page.querySelector<HTMLElement>(selector) }).init();

const shown = () => page.querySelector("h2")?.textContent?.trim();
const tap = (selector: string) => page.querySelector<HTMLElement>(selector)?.click();
const dismissed = vi.fn();
const navigate = vi.fn();
globalEvent.on("dismissherald", dismissed);
globalEvent.on("navigate", navigate);

/** The first herald brings its code along. */
const raise = async (event: () => void) => {
  // The listener loads the herald code by a dynamic import, so nothing is on the page right after
  // the event. The zero advance lets pending promises run, and the second wait covers the import
  // itself.
  event();
  await vi.advanceTimersByTimeAsync(0);
  await vi.dynamicImportSettled();
};
const raiseFirmware = () => raise(() => globalEvent.emit("heralds:fwUpdate"));
const raiseRemoved = (friendlyName: string) =>
  raise(() => globalEvent.emit("heralds:successRemoveNode", { friendlyName }));

beforeEach(() => {
  vi.useFakeTimers();
  // Each message meant for the host is logged, even where there is no host.
  vi.spyOn(console, "log").mockReturnValue();
});

afterEach(async () => {
  // The order matters: while the account herald is active, a call for `firmwareUpdate` returns
  // early, even one that dismisses. Once it is gone, the second event clears whichever herald is
  // left.
  await raise(() => globalEvent.emit("closeHeralds:validateAccount"));
  await raise(() => globalEvent.emit("closeHeralds:fwUpdate"));
  // Comes after the closings, which emit `dismissherald` themselves and would count in the next
  // test.
  dismissed.mockClear();
  navigate.mockClear();
  local.clear();
  delete window.Bridge;
  connectivity.isSetup = false;
});

test("a herald stands below the header; the next one takes its place in silence", async () => {
  await raiseFirmware();
  expect(page.querySelector("header + .herald")).not.toBeNull();
  await raiseRemoved("Kitchen & <b>Co</b>");
  expect(page.querySelectorAll(".herald").length).toBe(1);
  // The tags show up in the text content, so the name was inserted as text and not parsed as
  // markup.
  expect(shown()).toBe("Your Kitchen & <b>Co</b> node has been removed from your network.");
  // Replacing a herald removes its element without calling `clear`, which is what emits the event.
  expect(dismissed).not.toHaveBeenCalled();
});

test("a success clears itself after 5 s and leaves a newer herald alone", async () => {
  await raiseRemoved("Kitchen");
  vi.advanceTimersByTime(4999);
  expect(shown()).toContain("Kitchen");
  vi.advanceTimersByTime(1);
  expect([shown(), dismissed.mock.calls.length]).toEqual([undefined, 1]);

  await raiseRemoved("Hall");
  await raiseFirmware();
  // The timer of "Hall" still fires here, but `clear` resets `active` only if it is that same
  // herald, and removes just its own element.
  vi.advanceTimersByTime(5000);
  expect(shown()).toBe("Important update available.");
  tap(".close");
  expect(shown()).toBeUndefined();
});

// The first two kinds have `removeAfterClose`; the last two lack it and stay.
test.each([
  ["heralds:changeAdminPassword", undefined],
  ["heralds:devPriError", undefined],
  ["heralds:validateAccount", "Your account has not been verified. Please check your email."],
  ["heralds:fwUpdate", "Important update available."],
] as const)("when the dashboard is left, %s leaves %s", async (event, left) => {
  await raise(() => globalEvent.emit(event));
  expect(shown()).toBeDefined();
  await raise(() => globalEvent.emit("heralds:clear"));
  expect(shown()).toBe(left);
});

test("the links lead on", async () => {
  await raiseFirmware();
  tap(".link");
  // The path is chosen at the tap, so the herald already on screen leads to the nodes page from
  // now on.
  Object.assign(sandbox.connectivity as object, { isNodesRouter: true });
  vi.advanceTimersByTime(500);
  tap(".link");
  expect(navigate.mock.calls).toEqual([
    ["vantrel_router_admin", { methodToCall: "startFwUpdate" }],
    ["vantrel_router_admin/nodes", { methodToCall: "startFwUpdate" }],
  ]);
  // Following this link leaves the herald up; only a kind with the operation `displayMessage` is
  // cleared first, as the next one is.
  expect(shown()).toBe("Important update available.");

  await raise(() => globalEvent.emit("heralds:validateAccount"));
  tap(".link");
  expect([shown(), document.querySelector("dialog .spam")?.textContent]).toEqual([
    undefined,
    expect.stringContaining("No email?"),
  ]);

  // An open dialog holds no herald back: a short one would have ended by then.
  await raiseFirmware();
  expect(shown()).toBe("Important update available.");
});

test("the host shows heralds itself, except during setup, and names what the user chose", async () => {
  const receiveWebViewData = vi.fn();
  window.Bridge = { receiveWebViewData } as never;
  // Version 0 counts as no native support, so the herald is drawn in the page although a bridge
  // exists.
  local.set("nativeVersion", "0");
  await raiseFirmware();
  expect(shown()).toBeDefined();

  local.set("nativeVersion", "1");
  connectivity.isSetup = true;
  await raiseFirmware();
  expect([shown() !== undefined, receiveWebViewData.mock.calls]).toEqual([true, []]);

  connectivity.isSetup = false;
  await raiseRemoved("A & B");
  const msg = "Your A & B node has been removed from your network.";
  // The host gets the finished sentence from `nativeMessage` in place of the options.
  expect(receiveWebViewData.mock.lastCall).toEqual([{ type: "herald", key: "success", data: { msg } }]);
  expect(shown()).toBeUndefined();

  await raiseFirmware();
  const choose = (type: string, key: string) => {
    const event = new Event("heraldEvent");
    // The constructed type finds the listener; these own properties then hide it, so that the
    // listener reads the herald's name and operation.
    Object.defineProperties(event, { type: { value: type }, key: { value: key } });
    return raise(() => document.dispatchEvent(event));
  };
  // Ignored, because the active herald is now the firmware one. The next is ignored because its
  // key is not that herald's operation.
  await choose("success", "customNavigate");
  await choose("firmwareUpdateHerald", "constructor");
  expect(navigate).not.toHaveBeenCalled();
  await choose("firmwareUpdateHerald", "customNavigate");
  expect(navigate).toHaveBeenCalledOnce();
  await choose("firmwareUpdateHerald", "clear");
  const dismissal = { type: "herald", key: "firmwareUpdateHerald", data: { dismiss: true } };
  expect(receiveWebViewData.mock.lastCall).toEqual([dismissal]);

  receiveWebViewData.mockClear();
  // No herald is active any more, yet the host is still told to dismiss its own.
  await raise(() => globalEvent.emit("closeHeralds:fwUpdate"));
  expect(receiveWebViewData.mock.calls).toEqual([[dismissal]]);
});
