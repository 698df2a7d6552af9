/*
 * Runs the small utilities, from ids to the in-app browser, against a simulated phone. The tests
 * share one phone and one sandbox, into which the extensions put their helpers once. A test that
 * needs the native shell calls start() with a phone model, and the hook after each test takes the
 * shell away again.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { installShell } from "../../../simulator/phone/inProcess";
import { androidPhone, iPhone, type PhoneModel } from "../../../simulator/phone/phone";
import { World } from "../../../simulator/world";
import { device } from "../../runtime/device";
import { applicationSandbox } from "../../runtime/sandbox";
import { appNavigator } from "./appNavigator";
import { inAppBrowser } from "./inAppBrowser";
import { is24Hour } from "./is24Hour";
import { generateUUID, network, sessionId, sharedUtilities } from "./shared";

const { phone } = new World();
const sandbox = applicationSandbox(device);
for (const extension of [appNavigator, inAppBrowser, is24Hour, sharedUtilities])
  extension.initialize({ sandbox });
/**
 * Read only after the loop: addUtilities() replaces `sandbox.util` with a new object, so an
 * earlier reference would lack `shared`.
 */
const { util } = sandbox;

let uninstall = () => {};
const start = (model: PhoneModel) => {
  phone.device = model;
  uninstall = installShell(phone);
};
// `void` keeps the spy from being returned, since Vitest would call a returned function as a
// clean-up.
beforeEach(() => void vi.spyOn(console, "log").mockReturnValue());
afterEach(() => {
  uninstall();
  vi.useRealTimers();
});

test("ids are random UUIDs of version 4", () => {
  const ids = Array.from({ length: 50 }, generateUUID);
  // Byte 6 keeps its low four bits behind a 4, so 0xab becomes 4b; byte 8 lands between 80 and bf,
  // hence the 8, 9, a or b.
  for (const id of ids)
    expect(id).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/);
  expect(new Set(ids).size).toBe(50);
});

test("a sign-in renews the session's id, a change of network the network's", () => {
  const before = sessionId();
  expect(sessionId()).toBe(before);
  util.shared.setSession();
  expect(sessionId()).not.toBe(before);
  // The id lives in the module, so this check must run before the first setId() here.
  expect(network.id).toBe(0);
  network.setId();
  expect(network.id).toMatch(/^[\da-f-]{36}$/);
});

test.each([
  [true, "true"],
  [false, "false"],
  [undefined, "false"],
])("a phone whose 24-hour setting is %s stores %s", async (setting, stored) => {
  start(androidPhone);
  phone.uses24Hour = setting as boolean;
  await util.is24Hour.getSettings();
  expect([localStorage.getItem("is24Hour"), util.is24Hour.isUsing24Hour()]).toEqual([
    stored,
    setting === true,
  ]);
});

test.each([
  ["leaves the app on Android", androidPhone, 1],
  ["does nothing on an iPhone", iPhone, 0],
])("exitApp %s", async (_, model, times) => {
  // Faked before the shell is installed, so that running all timers would also bring out a late
  // close on the iPhone.
  vi.useFakeTimers();
  start(model);
  const closed = vi.fn();
  phone.events.once("closed", closed);
  util.appNavigator.exitApp();
  await vi.runAllTimersAsync();
  expect(closed).toHaveBeenCalledTimes(times);
});

const android =
  "clearcache=no,toolbar=yes,location=yes,toolbarcolor=#f6f6f6,urlcolor=#333333,navigationbuttoncolor=#000000,closebuttoncolor=#000000,toolbarposition=top";
const apple = `${android.replace("location=yes", "location=no")},closebuttoncaption=Done`;

test.each([
  ["Android", androidPhone, "", undefined, android],
  ["an iPhone", iPhone, "", undefined, apple],
  ["an iPhone in Arabic", iPhone, "rightToLeft", undefined, `${apple},lefttoright=yes`],
  ["a caller with options of its own", iPhone, "", "toolbar=no", "toolbar=no"],
])("the browser's options for %s", (_, model, className, options, expected) => {
  start(model);
  document.documentElement.className = className;
  // The shell must be installed by now. The spy still calls through, so the phone really opens the
  // page.
  const exec = vi.spyOn(window.nativeShell!, "exec");
  const closed = vi.fn();
  util.inAppBrowser.open("https://help.example/", undefined, options)?.on("exit", closed);
  expect(exec.mock.calls[0]?.slice(2)).toEqual([
    "InAppBrowserPlugin",
    "open",
    ["https://help.example/", "_blank", expected],
  ]);
  expect(phone.browser).toBe("https://help.example/");
  phone.closeBrowser();
  expect(closed).toHaveBeenCalledOnce();
});

test("outside the shell a web page opens in a window of its own, without a handle", () => {
  // With `noopener` a browser returns null here, so there is no window to hand back.
  const open = vi.spyOn(window, "open").mockReturnValue(null);
  uninstall();
  expect(util.inAppBrowser.open("https://help.example/")).toBeUndefined();
  expect(open).toHaveBeenCalledWith("https://help.example/", "_blank", "noopener");
});
