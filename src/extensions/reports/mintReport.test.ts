/*
 * Runs the reporter against a fake native shell that writes down each call instead of carrying it
 * out. `startReporter` lays the services a test needs over a sandbox, starts a new reporter and
 * returns it; the test then reads the calls from `sent` and the console lines from `log`. Two
 * screens are set up before each test, and afterwards the cache, the screens and the globals on
 * `window` are put back.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { vrex } from "../../corvex-lib/corvex-vrex";
import type { Application } from "../../runtime/application";
import { device } from "../../runtime/device";
import { Emitter } from "../../runtime/emitter";
import { applicationSandbox } from "../../runtime/sandbox";
import { manager, shown, type ViewEntry } from "../../runtime/screens";
import { Failure } from "../../vrex-js/failure";
import { MintReport } from "./mintReport";

type Sent = [action: string, ...args: unknown[]];

let sent: Sent[];
let log: unknown[][];

/** The reporter of an app whose shell has, or lacks, the kit for reports. */
function startReporter(services: object = {}, plugins = ["MintPlugin"]) {
  // Emptied at each start, so a test that starts two reporters reads the calls of the second one
  // alone.
  sent = [];
  log = [];
  // The two callbacks are ignored, so the reporter gets no answer to a call. An entry is the
  // action followed by its arguments, for example ["setUserIdentifier", "phone-1"].
  const exec = (_ok: unknown, _failed: unknown, _service: string, action: string, args: unknown[]) =>
    sent.push([action, ...args]);
  window.nativeShell = { services: plugins, exec } as never;
  window.device = { platform: "Android", version: "14", uuid: "phone-1" };
  for (const level of ["log", "error"] as const) {
    vi.spyOn(console, level).mockImplementation((...args) => void log.push(args));
  }
  const app = { sandbox: applicationSandbox(device) } as Application;
  // A service left out stays undefined, which is how the tests reach the reporter's "unknown"
  // values.
  Object.assign(app.sandbox, services);
  new MintReport().initialize(app);
  return app.sandbox.mintReport;
}

/**
 * An event or view is sent as action, name and fields, so the fields are at index 2.
 */
const lastFields = () => sent.at(-1)?.[2] as Record<string, unknown>;
const onWifi = { wifi: true, data: false, none: false, unknown: false };

beforeEach(() => {
  for (const path of ["a", "a/b"]) manager.set(path, { path } as ViewEntry);
  Object.assign(shown, { path: "a/b", last: "a" });
});
// The reporter's crash hook calls the handler it found on `window.onerror`. Without the reset, the
// hooks of earlier tests would form a chain.
afterEach(() => {
  vrex.cache.clear();
  manager.clear();
  Object.assign(shown, { path: "", last: "" });
  Object.assign(device, { os: "web" });
  window.onerror = null;
  delete window.nativeShell;
  delete window.device;
  delete window.Bridge;
});

test("a session begins with the phone's id and goes to the build's collector", () => {
  startReporter();
  expect(sent).toEqual([
    [
      "startSession",
      expect.stringMatching(/^https:\/\/[^/]+:443\/services\/collector\/mint$/),
      expect.any(String),
    ],
    ["setUserIdentifier", "phone-1"],
  ]);
});

// The input has a case for each change made to data: passwords are masked whether filled or empty
// and at any depth, null becomes the word "null", and the colon and the dot of the address turn
// into hyphens.
test("an event says where it happened, and nothing private", () => {
  const info = { modelNumber: "QX300", hardwareVersion: "1", firmwareVersion: "1.0", serialNumber: "47A1" };
  vrex.cache.keep("/core/GetDeviceInfo", { result: "OK", output: info });
  const connectivity = { getConnection: () => onWifi, getCredentials: () => ({ loginType: "local" }) };
  const data = {
    password: 'a"b',
    empty: { password: "" },
    list: [null, 1],
    timestamp: 5,
    url: "https://a.b/c",
  };
  startReporter({ connectivity }).logEvent("Saved", data);
  expect(sent.at(-1)).toEqual([
    "logEvent",
    "Saved",
    {
      password: "xxxxxxxxxxxxxxx",
      empty: { password: "xxxxxxxxxxxxxxx" },
      list: ["null", 1],
      url: "https-//a-b/c",
      router_model: "QX300 (v.1)",
      firmwareVersion: "1.0",
      serialNumber: "47A1",
      timestamp: expect.any(Number),
      currentView: "a/b",
      previousView: "a",
      language: undefined,
      loginType: "local",
      connection: "wifi",
    },
  ]);
  // The reporter's own fields are spread last, so its clock replaces the caller's 5. The caller's
  // object keeps its 5, because the fields are built from a copy.
  expect(lastFields()["timestamp"]).not.toBe(5);
  expect(data.timestamp).toBe(5);
  expect(log.at(-1)).toEqual([
    expect.stringMatching(/^Mint log Event: Saved : .* GMT$/),
    "UId: phone-1",
    lastFields(),
  ]);
});

// The flags are tested in the order wifi, data, none. The first row has both wifi and data set and
// must give "wifi".
test.each([
  [{ ...onWifi, data: true }, "wifi"],
  [{ ...onWifi, wifi: false, data: true }, "LTE"],
  [{ ...onWifi, wifi: false, none: true }, "none"],
  [{ ...onWifi, wifi: false, unknown: true }, "unknown"],
])("with the connection %j", (connection, expected) => {
  const connectivity = { getConnection: () => connection, getCredentials: () => ({}) };
  startReporter({ connectivity }).logView("a/b", { previousView: "caller's" });
  expect(lastFields()).toMatchObject({ connection: expected, loginType: "unknown", previousView: "a" });
});

// The cache is empty here, so the reporter falls back on the router that discovery found, and each
// value missing there becomes a question mark.
test("a router that was only found is named; an unknown one has question marks", () => {
  const discoveredRouters = { getLocal: () => ({ info: { modelNumber: "RK5500", serialNumber: "1" } }) };
  startReporter({ discoveredRouters }).logEvent("x");
  expect(lastFields()).toMatchObject({
    router_model: "RK5500 (v.?)",
    serialNumber: "1",
    firmwareVersion: "?",
  });
  startReporter({ discoveredRouters: { getLocal: () => undefined } }).logEvent("x");
  expect(lastFields()).toMatchObject({ router_model: "? (v.?)" });
});

// An object that contains itself makes `JSON.stringify` throw. The error field then stands in for
// the data, while the reporter's own fields are still added.
test("data that has no JSON form does not lose the event", () => {
  const circle: Record<string, unknown> = {};
  circle["self"] = circle;
  startReporter().logEvent("Odd", circle);
  expect(lastFields()).toMatchObject({ error: "JSON PARSE ERROR", connection: "unknown" });
});

test("a crash takes along what the app was doing, and is handed on", () => {
  const before = vi.fn(() => true);
  window.onerror = before;
  startReporter();
  const failure = Object.assign(new Error("the library's own"), {
    name: "CorvexLibException",
    traces: "t1 > t2",
  });
  // The hook returns what the earlier handler returned, here true. As the error bears the
  // library's name, its own message replaces "Script error" in the log and in the call to that
  // handler.
  expect(window.onerror?.("Script error", "app.js", 7, 1, failure)).toBe(true);
  const extra = Object.fromEntries(
    sent.filter(([action]) => action === "addExtraData").map(([, ...pair]) => pair),
  );
  // Extra data is sent as text, so a missing language arrives as the word "undefined".
  expect(extra).toMatchObject({ currentView: "a/b", language: "undefined", traces: "t1 > t2" });
  expect(log.at(-1)).toEqual(["Mint Log Error", "UId: phone-1", "the library's own", "app.js", 7]);
  expect(sent.at(-1)).toEqual(["leaveBreadcrumb", failure.stack]);
  expect(before).toHaveBeenCalledWith("the library's own", "app.js", 7);
});

test("so does an error in a listener or in async code, but no failed request", () => {
  const before = vi.fn();
  window.onerror = before;
  startReporter();
  // The reporter reads nothing but `reason`, so a plain event with that property will do.
  const reject = (reason: Error) =>
    window.dispatchEvent(Object.assign(new Event("unhandledrejection"), { reason }));
  const events = new Emitter();
  events.on("change", () => {
    throw new Error("in a listener");
  });
  events.emit("change");
  reject(new Error("in async code"));
  reject(new Failure("lost"));
  // The `Failure` is missing from the list, and the last breadcrumb is still that of the error
  // before it.
  expect(before.mock.calls.map(([message]) => message)).toEqual(["in a listener", "in async code"]);
  expect(sent.at(-1)).toEqual(["leaveBreadcrumb", expect.stringContaining("in async code")]);
});

// The system and the host must be set before the start, because the reporter looks up its way of
// sending once, in `init`. The shell is present too, but `sent` stays empty.
test("an iPhone's reports go through its host", () => {
  Object.assign(device, { os: "ios" });
  const receiveWebViewData = vi.fn();
  window.Bridge = { receiveWebViewData } as never;
  startReporter().sendReport();
  expect(receiveWebViewData).toHaveBeenLastCalledWith({ type: "mint", key: "flush", data: [] });
  expect(sent).toEqual([]);
});

// The operations are taken off the object on purpose: they are bound and must work without it.
// `window.onerror` stays null because `init` returns before it installs the hook.
test("without the kit nothing happens", () => {
  const { logEvent, logView, leaveBreadcrumb, addExtraData, sendReport } = startReporter({}, []);
  logEvent("x");
  logView("x");
  leaveBreadcrumb("x");
  addExtraData("x", 1);
  sendReport();
  expect([sent, log, window.onerror]).toEqual([[], [], null]);
});
