import { html } from "lit-html";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import { create } from "../../../runtime/create";
import { device } from "../../../runtime/device";
import { globalEvent } from "../../../runtime/globalEvent";
import { applicationSandbox } from "../../../runtime/sandbox";
import type { ViewEntry } from "../../../runtime/screens";
import { local, session } from "../../../runtime/store";
import { DashboardTile } from "../../../shared/tile";
import { Homescreen } from "./homescreen";

vi.mock("./live", () => ({
  goLive: vi.fn(async () => {}),
  keepFollowing: vi.fn(),
  readTile: (_: unknown, tile: DashboardTile) => tile.fetch?.(),
}));

class Tile extends DashboardTile {
  static life: string[] = [];
  override listen = () => Tile.life.push("open");
  override fetch = () => Tile.life.push("read");
  override close() {
    super.close();
    Tile.life.push("close");
  }
  override template = () => html`How the Wi-Fi is`;
}
class Broken extends DashboardTile {
  override initialize() {
    throw new Error("a broken tile");
  }
}
vi.mock("../../../features/tiles", () => ({
  get tiles() {
    const [vantrel_parental_controls, vantrel_bridgemode] = [DashboardTile, DashboardTile];
    return {
      vantrel_wireless: Tile,
      vantrel_guest_access: Broken,
      vantrel_parental_controls,
      vantrel_bridgemode,
    };
  },
}));

const connectivity = {
  isNodesRouter: false,
  isBridge: false,
  isInBridgeMode: () => connectivity.isBridge,
  getCredentials: () => ({ loginType: "local" }),
  iceMachine: { context: { device: {}, hasSeenOffline: false } as Record<string, unknown> },
};
const navigations: unknown[][] = [];
let dashboard: Homescreen;

async function openDashboard(): Promise<void> {
  const nothing = () => {};
  const sandbox = Object.assign(applicationSandbox(device), {
    name: "vantrel_homescreen",
    connectivity,
    util: { keyboard: { hide: nothing } },
    uiInterface: { hideSpinner: nothing },
    nativeCommunicationsManager: { getVersion: () => false, showWebview: nothing },
    HeraldsManager: class {
      init() {}
    },
  });
  const entry = { path: "vantrel_homescreen", viewType: "page", sandbox } as unknown as ViewEntry;
  dashboard = create(Homescreen, { sandbox, entry });
  dashboard.open();
  await vi.advanceTimersByTimeAsync(0);
}

const says = () => dashboard.$(".networkName")?.textContent?.replace(/\s+/g, " ").trim();
const keep = (action: string, output: unknown) => vrex.cache.keep(action, { result: "OK", output });
const router = { isAuthority: true, isOnline: true, nodeType: "Master" };

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, "error").mockImplementation(() => {});
  Object.assign(connectivity, { isNodesRouter: false, isBridge: false });
  connectivity.iceMachine.context = { device: {}, hasSeenOffline: false };
  Tile.life = [];
  globalEvent.on("navigate", (...navigation) => navigations.push(navigation));
  navigations.length = 0;
});

afterEach(() => {
  dashboard.remove();
  for (const event of ["connectivity:offline", "connectivity:online", "navigate"] as const) {
    globalEvent.off(event);
  }
  vrex.cache.clear();
  for (const store of [local, session]) store.clear();
  vi.useRealTimers();
});

test.each([
  { home: "a mesh with a named router", ssid: "Home", deviceName: "Living room", isMesh: true, name: "Home" },
  { home: "a single router", ssid: "Home", deviceName: "Living room", name: "Living room" },
  { home: "a mesh whose radios are unknown", deviceName: "Living room", isMesh: true, name: "Living room" },
  { home: "one that was seen by the last check alone", stored: "Office", name: "Office" },
  { home: "one that nobody knows", name: "Your router" },
  { home: "one that would like to be markup", deviceName: "<b>Tom</b> & Jerry", name: "<b>Tom</b> & Jerry" },
])("$home goes by the name of $name", async ({ ssid, deviceName, isMesh, stored, name }) => {
  keep("/core/GetDeviceInfo", { serialNumber: "1", services: isMesh ? ["/nodes/setup/Setup"] : [] });
  if (ssid) keep("/wirelessap/GetRadioInfo", { radios: [{ settings: { ssid } }] });
  if (deviceName) keep("/devicelist/allDevices", [{ ...router, deviceName }]);
  if (stored) local.set("iceMachineConnectivity", { routerName: stored });
  await openDashboard();
  expect(says()).toBe(`${name} is Online`);
  expect((connectivity.iceMachine.context["device"] as { routerName: string }).routerName).toBe(name);
});

test("devices count when they are online and neither the router nor a node", async () => {
  const client = { isAuthority: false, nodeType: "" };
  await openDashboard();
  expect(dashboard.$(".devices .spinner")).not.toBeNull();
  expect(dashboard.$<HTMLButtonElement>(".devices")?.disabled).toBe(true);

  const devices = [
    ...[router, { ...router, isAuthority: false, nodeType: "Slave" }],
    ...[
      { ...client, isOnline: true },
      { ...client, isOnline: true, isGuest: true },
    ],
    { ...client, isOnline: false },
  ];
  keep("/devicelist/allDevices", devices);
  dashboard.afterSync();
  dashboard.updateNow();
  expect(dashboard.$(".devices")?.textContent).toMatch(/^\s*2\s+Devices\s*$/);
  dashboard.$(".devices")?.click();
  expect(navigations).toEqual([["vantrel_devicelist", {}]]);
});

test("only an interruption of more than two seconds shows", async () => {
  await openDashboard();
  globalEvent.emit("connectivity:offline");
  await vi.advanceTimersByTimeAsync(1000);
  globalEvent.emit("connectivity:online", {}, {});
  await vi.advanceTimersByTimeAsync(5000);
  expect(says()).toBe("Your router is Online");

  globalEvent.emit("connectivity:offline");
  await vi.advanceTimersByTimeAsync(2000);
  expect(says()).toBe("Your router is Offline");

  // The user goes on without the internet.
  connectivity.iceMachine.context["hasSeenOffline"] = true;
  globalEvent.emit("connectivity:online", {}, {});
  await vi.advanceTimersByTimeAsync(0);
  expect(says()).toBe("Your router is Offline");
});

test.each([
  { restartPath: "vantrel_login/cloudlogin", opens: "vantrel_login/nodesLogin", stays: true },
  { restartPath: "vantrel_router_admin", opens: "vantrel_router_admin", stays: false },
  { restartPath: "/", opens: undefined, stays: false },
])("a restart that was to lead to $restartPath", async ({ restartPath, opens, stays }) => {
  session.set("restartPath", restartPath);
  await openDashboard();
  expect(navigations.map(([path]) => path)).toEqual(opens ? [opens] : []);
  expect(session.get("restartPath") !== null).toBe(stays);
});

test("tiles live with the dashboard, and a broken one takes nobody along", async () => {
  await openDashboard();
  expect(dashboard.$(".tiles .vantrel_wireless")?.textContent).toContain("How the Wi-Fi is");
  expect(dashboard.$(".tiles .vantrel_guest_access")).toBeNull();
  dashboard.close();
  dashboard.updatedFromRouter = true;
  dashboard.open();
  dashboard.afterTransition();
  expect(Tile.life).toEqual(["open", "close", "open", "read"]);
});

test("bridge mode changes the tiles and the way to the devices", async () => {
  await openDashboard();
  expect(dashboard.$(".vantrel_bridgemode")).toBeNull();
  connectivity.isBridge = true;
  globalEvent.emit("bridgeModeEnabled");
  await vi.advanceTimersByTimeAsync(0);
  expect(dashboard.$(".vantrel_bridgemode")).not.toBeNull();
  expect(dashboard.$(".vantrel_parental_controls")).toBeNull();
  expect(dashboard.$(".devices")).toBeNull();
  expect(dashboard.$(".bridgeMode")?.textContent).toContain("Bridge Mode");
});
