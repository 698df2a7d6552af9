/*
 * Tests the traffic between the app and its native host in both directions, with a simulated phone
 * as the host. The functions on the sandbox, the host's `receive` and the setup machine's `send`
 * record their calls in the one list `done`, so most tests check the order of the steps as well as
 * their content. The list and the phone's shell are renewed before each test, while the manager is
 * initialized once and shared. Timers are faked, so a delay passes only when a test advances the
 * clock.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { installShell } from "../../simulator/phone/inProcess";
import { androidPhone, iPhone } from "../../simulator/phone/phone";
import { World } from "../../simulator/world";
import { listenToHost } from "../plugins/hostEvents";
import { device } from "../runtime/device";
import { globalEvent } from "../runtime/globalEvent";
import { applicationSandbox } from "../runtime/sandbox";
import { manager } from "../runtime/screens";
import { local } from "../runtime/store";
import { setupMachine } from "../shared/machines/setupMachine";
import { nativeCommunicationsManager } from "./nativeCommunicationsManager";

const world = new World();
const { phone } = world;
const sandbox = applicationSandbox(device);

/** What the app did, in order. */
let done: unknown[];
/**
 * Makes a function that records its name and arguments and returns `answer`: calling
 * `note("logout")` with no arguments adds ["logout"]. It looks up `done` at the time of the call,
 * so functions made once here also write to the new list of each later test.
 */
const note =
  (name: string, answer?: unknown) =>
  (...args: unknown[]) => {
    done.push([name, ...args]);
    return answer;
  };

const iceMachine = { troubleshoot: note("troubleshoot") };
Object.assign(sandbox, {
  connectivity: {
    // Records nothing, so the expected lists do not tell whether it was called.
    dropOriginalCredentials: () => {},
    setCredentials: note("credentials", Promise.resolve()),
    setCommunicationType: note("setCommunicationType", Promise.resolve()),
    openTroubleshooting: note("openTroubleshooting"),
    // Not loaded yet
    iceMachine: undefined,
    // The only way to `iceMachine`: a recorded "troubleshoot" shows that the machine was loaded
    // first.
    loadIceMachine: async () => iceMachine,
  },
  discoveredRouters: { search: () => Promise.reject(new Error("nobody there")), setLocal: note("setLocal") },
  authentication: { authorize: note("authorize"), logout: note("logout") },
});

let uninstall: () => void;

const start = (model = iPhone) => {
  phone.device = model;
  uninstall = installShell(phone);
  listenToHost();
};

// The document keeps its listeners, so there is one instance for all tests.
nativeCommunicationsManager.initialize({ sandbox });
const native = sandbox.nativeCommunicationsManager;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, "log").mockReturnValue();
  done = [];
  start();
  // Replaces the host's own handling, so a message to it is recorded and has no further effect.
  vi.spyOn(phone.host, "receive").mockImplementation((...message) => void done.push(message));
  vi.spyOn(setupMachine, "send").mockImplementation(note("setupMachine"));
});
afterEach(() => {
  uninstall();
  localStorage.clear();
  vi.useRealTimers();
});

const navigation = { path: "page/vantrel_help", fromBackButton: false, options: {} };

test.each<[string, () => void, string, unknown]>([
  ["showWebview", () => native.showWebview(), "manageWebview", "show"],
  ["hideWebview", () => native.hideWebview(), "manageWebview", "hide"],
  ["sendToNative", () => native.sendToNative("startPolling"), "manageWebview", "startPolling"],
  [
    "sendStatusToNative",
    () => native.sendStatusToNative("deviceReady"),
    "webViewStatusListener",
    "deviceReady",
  ],
  ["sendInfoToNative", () => native.sendInfoToNative({ type: "log" }), "receiveWebViewData", { type: "log" }],
  [
    "navigateToNativeScreen",
    () => native.navigateToNativeScreen(navigation),
    "navigateNativeView",
    navigation,
  ],
  ["clearNativeCacheData", () => native.clearNativeCacheData(), "clearWebViewData", "clearCache"],
  ["clearWebViewNavigation", () => native.clearWebViewNavigation(), "clearWebViewData", "clearNavigation"],
  ["clearAndHideWebview", () => native.clearAndHideWebview(), "clearWebViewData", "clearWebViewPath"],
  ["clearCredentials", () => native.clearCredentials(), "clearWebViewData", "clearCredentials"],
])("%s tells the host, and nobody on Android", (_, call, operation, message) => {
  call();
  expect(done).toEqual([[operation, message]]);
  // The iPhone's shell must go first, because `start` overwrites `uninstall`. Afterwards
  // `afterEach` removes the Android one.
  uninstall();
  start(androidPhone);
  call();
  // The list was not emptied in between: its one entry is the iPhone's, so the call on Android
  // added none.
  expect(done).toHaveLength(1);
});

test("the host is there when it says its version, also 0", () => {
  expect(native.getVersion()).toBe(false);
  local.set("nativeVersion", "0");
  expect(native.getVersion()).toBe("0");
  // The version is still stored here, so it is the missing bridge alone that turns the answer to
  // false.
  delete window.Bridge;
  expect(native.getVersion()).toBe(false);
});

const cloud = {
  ...{ username: "owner@example.com", password: "p", clientId: "c", token: "t", refresh_token: "r" },
  ...{ serialNumber: "A1", networkId: "n" },
};
const router = { serialNumber: "A1", adminPassword: "p", routerFriendlyName: "Home" };

// Each row has the host's message, its fields and the complete list of steps that must follow.
// Credentials are set before `authorize` or `restartApp`. An `ip` does not become part of them,
// but goes to `setLocal` in between.
test.each<[string, Record<string, unknown>, unknown[]]>([
  [
    "showCloudLoginDashboard",
    cloud,
    [["credentials", { ...cloud, loginType: "cloud", fromNative: true }], ["authorize"]],
  ],
  [
    "showLocalLoginDashboard",
    router,
    [["credentials", { ...router, loginType: "local", fromNative: true }], ["authorize"]],
  ],
  [
    "showLocalLoginDashboard",
    { ...router, ip: "10.0.0.1" },
    [
      ["credentials", { ...router, loginType: "local", fromNative: true }],
      ["setLocal", "10.0.0.1"],
      ["authorize"],
    ],
  ],
  ["LocalLogout", {}, [["logout"]]],
  ["TroubleShootNodes", {}, [["openTroubleshooting"]]],
  [
    "RestartNimbra",
    { networkId: "n", serialNumber: "A1" },
    [["credentials", { networkId: "n", serialNumber: "A1" }], ["restartApp"]],
  ],
  [
    "troubleshootOfflineNetworks",
    { friendlyName: "Home", model: "QX300", networkId: "n" },
    [
      ["troubleshoot", "n", { routerName: "Home", modelNumber: "QX300" }],
      ["manageWebview", "show"],
    ],
  ],
])("%s", async (name, fields, expected) => {
  const stop = globalEvent.on("restartApp", note("restartApp"));
  phone.host.send(name, fields);
  // Lets pending promises settle, such as that of `loadIceMachine`, without moving the clock
  // forward.
  await vi.advanceTimersByTimeAsync(0);
  stop();
  expect(done).toEqual(expected);
  // Both logins use the password "p". A logged object that still had it would show the letter in
  // quotes, which other words with a p do not match.
  expect(JSON.stringify(vi.mocked(console.log).mock.calls)).not.toContain('"p"');
});

const begin = [
  ["clearWebViewData", "clearCache"],
  ["setupMachine", "DISCOVER"],
];

test.each([
  ["legacy", "LEGACY"],
  ["anything else", "START"],
  [undefined, "START"],
])("a setup that the host starts on page %s goes on with %s", (page, event) => {
  if (page) local.set("nativeSetupPage", page);
  phone.host.send("Setup");
  // Messages and events are sent twice on purpose. Each `Setup` repeats the beginning, but the
  // machine gets its next event only once and the host hears of the completion only once, so
  // listeners must not pile up.
  phone.host.send("Setup");
  expect(local.get("nativeSetupPage")).toBeNull();
  setupMachine.event.emit("DEFAULT");
  setupMachine.event.emit("DEFAULT");
  setupMachine.event.emit("READY");
  setupMachine.event.emit("SETUPCOMPLETE");
  setupMachine.event.emit("SETUPCOMPLETE");
  // Long enough for `hideSetupSpinner` to show up if it were still due. It must not, because
  // DEFAULT came before READY here.
  vi.advanceTimersByTime(500);
  expect(done).toEqual([
    ...begin,
    ...begin,
    ["setupMachine", event],
    ["webViewStatusListener", "setupCompleted"],
  ]);
});

test("a setup that runs already takes the host's spinner away", () => {
  phone.host.send("Setup");
  setupMachine.event.emit("READY");
  // After READY the setup counts as running, so this late DEFAULT must not send START.
  setupMachine.event.emit("DEFAULT");
  // The delay is checked on both sides of its limit: nothing at 499 milliseconds, the message at
  // 500.
  vi.advanceTimersByTime(499);
  expect(done).toEqual(begin);
  vi.advanceTimersByTime(1);
  expect(done).toEqual([...begin, ["manageWebview", "hideSetupSpinner"]]);
});

test("a field may be called like a member of every event", () => {
  // Returns what a listener reads from the event, so that the fields can be compared below. `type`
  // is a read-only property of every DOM event, which a plain assignment would not change from
  // "heraldEvent" to "firmware".
  const hear = vi.fn((event: Event) => [event.type, (event as Event & { key?: string }).key]);
  document.addEventListener("heraldEvent", hear, { once: true });
  phone.host.send("heraldEvent", { type: "firmware", key: "confirm" });
  expect(hear).toHaveReturnedWith(["firmware", "confirm"]);
});

test.each([
  ["startLocalNimbraSetup", "startLocalNimbraSetup"],
  ["anythingElse", "startNimbra"],
])("%s opens the setup screen once its widget is there", async (method, methodToCall) => {
  const stops = [globalEvent.on("preload", note("preload")), globalEvent.on("navigate", note("navigate"))];
  // Not awaited, because the setup goes on only after the `router:loaded` that is emitted further
  // down; waiting here would block the test.
  void native.startNimbraSetup(method);
  await vi.advanceTimersByTimeAsync(0);
  // Another widget's arrival must not open the screen: the list still ends with the preload.
  globalEvent.emit("router:loaded", { widget: "vantrel_wireless" });
  await vi.advanceTimersByTimeAsync(0);
  expect(done).toEqual([["setCommunicationType"], ["preload", "vantrel_nodes_setup"]]);
  globalEvent.emit("router:loaded", { widget: "vantrel_nodes_setup" });
  await vi.advanceTimersByTimeAsync(0);
  // Skips the two entries that were checked above. The web view is shown before the app navigates.
  expect(done.slice(2)).toEqual([
    ["manageWebview", "show"],
    ["navigate", "vantrel_login/nativeSetup", { methodToCall }],
  ]);
  // Listeners that stayed would record `preload` and `navigate` in the lists of later tests too.
  for (const stop of stops) stop();
  manager.clear();
});
