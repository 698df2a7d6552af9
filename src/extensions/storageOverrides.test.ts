import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { installShell } from "../../simulator/phone/inProcess";
import { iPhone } from "../../simulator/phone/phone";
import { World } from "../../simulator/world";
import { listenToHost } from "../plugins/hostEvents";
import { device } from "../runtime/device";
import { applicationSandbox } from "../runtime/sandbox";
import { local, session } from "../runtime/store";
import { storageOverrides } from "./storageOverrides";

const world = new World();
world.phone.device = iPhone;
const sandbox = applicationSandbox(device);
sandbox.connectivity = { getCredentials: () => ({ serialNumber: "A1" }) } as typeof sandbox.connectivity;
storageOverrides.initialize({ sandbox });

/** What the host was told, oldest first. */
const told = () => vi.mocked(world.phone.host.receive).mock.calls.map(([, message]) => message);
const devices = (...names: string[]) => ({ result: "OK", output: { devices: names } });
const answers = (list = devices("node"), others = {}) =>
  JSON.stringify({ A1: { "x/GetDevices": list, ...others } });

let uninstall: () => void;
beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, "error").mockReturnValue();
  uninstall = installShell(world.phone);
  listenToHost();
  localStorage.clear();
  sessionStorage.clear();
  vi.spyOn(world.phone.host, "receive");
});
afterEach(() => {
  vi.runAllTimers();
  uninstall();
  vi.useRealTimers();
});

test.each<[string, () => void, unknown[]]>([
  ["a local value", () => local.set("eula", "seen"), [{ type: "storage", key: "eula", data: "seen" }]],
  [
    "a session value",
    () => session.set("restart", true),
    [{ type: "session", key: "restart", data: "true" }],
  ],
  ["a record", () => local.set("a", { b: 1 }), [{ type: "storage", key: "a", data: '{"b":1}' }]],
  ["an empty text", () => local.set("a", ""), [{ type: "storage", key: "a", data: "" }]],
  ["a key that is not there", () => local.remove("a"), [{ type: "storage", key: "a", data: null }]],
  ["a whole store", () => session.clear(), [{ type: "session", key: null, data: null }]],
  ["the log kept for a restart", () => session.set("beforeRestartLog", "[]"), []],
  ["a change to be kept from the host", () => local.set("nativeVersion", "1", { fromBridge: true }), []],
  [
    "the session's answers",
    () => session.set("dataCache", answers()),
    [{ type: "session", key: "dataCache", data: answers() }],
  ],
])("the host hears of %s", (_, change, messages) => {
  change();
  expect(told()).toEqual(messages);
});

test("the same text is told and written once", () => {
  local.set("eula", "seen");
  local.set("eula", "seen");
  expect(told()).toHaveLength(1);
});

test("kept answers are told every two seconds at most, the last ones", () => {
  for (const name of ["one", "two", "three"]) {
    local.set("dataCache", answers(devices(name)));
    vi.advanceTimersByTime(600);
  }
  expect(told()).toEqual([]);
  vi.advanceTimersByTime(200);
  expect(told()).toEqual([{ type: "storage", key: "dataCache", data: answers(devices("three")) }]);
});

const radios = {
  result: "OK",
  output: { radios: [{ settings: { wpaPersonalSettings: { passphrase: "sail" } } }] },
};

test.each([
  ["a device list without devices", answers(devices()), undefined],
  ["an answer without a list", answers({ result: "OK" } as never), undefined],
  ["a text that is no JSON", "{", undefined],
  ["answers with a passphrase", answers(undefined, { "x/GetRadioInfo": radios }), answers()],
  [
    "another router's empty list",
    '{"B2":{"x/GetDevices":{"result":"OK"}}}',
    '{"B2":{"x/GetDevices":{"result":"OK"}}}',
  ],
])("of %s the host gets only what it may have", (_, value, data) => {
  local.set("dataCache", value);
  vi.advanceTimersByTime(2000);
  expect(told()).toEqual(data ? [{ type: "storage", key: "dataCache", data }] : []);
  expect(local.get("dataCache")).toBe(value);
});

test.each([
  ["removed", () => local.remove("dataCache")],
  ["replaced by the host's own", () => push("localStorage", "dataCache", answers(devices("hers")))],
])("answers that were %s meanwhile are not told any more", (_, change) => {
  local.set("dataCache", answers());
  change();
  vi.mocked(world.phone.host.receive).mockClear();
  vi.advanceTimersByTime(2000);
  expect(told()).toEqual([]);
});

const push = (storageType: string, key?: string, value?: string) =>
  world.phone.host.send("storageChange", { storageType, key, value });

test("the host's changes are applied and never sent back", () => {
  localStorage.setItem("old", "1");
  localStorage.setItem("kept", "1");
  push("sessionStorage", "isNativeView", "true");
  push("localStorage", "old");
  push("localStorage", "dataCache", answers(undefined, { "x/GetRadioInfo": radios }));
  expect(sessionStorage.getItem("isNativeView")).toBe("true");
  expect({ ...localStorage }).toEqual({ kept: "1", dataCache: answers() });
  push("localStorage");
  expect(localStorage.length).toBe(0);
  vi.advanceTimersByTime(2000);
  expect(told()).toEqual([]);
});

test("without a host nothing is told", () => {
  delete window.Bridge;
  local.set("eula", "seen");
  expect(told()).toEqual([]);
});
