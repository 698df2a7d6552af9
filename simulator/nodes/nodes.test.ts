/*
 * Drives the setup of new nodes in a simulated home and checks what nodes, phone and cloud then
 * report. Every test gets a fresh world under fake timers, with `node` as the first of its new
 * nodes. Orders and scenes change the home, requests go straight to a router's `answer`, and
 * simulated time passes through `wait`. A test therefore has to wait past a step's duration before
 * it reads the outcome.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { Port } from "../../src/corvex-lib/corvex-vrex/actions/nodes/setup";
import { orders } from "../orders";
import { provider } from "../router/modem";
import { playScenes, scenes } from "../scenes";
import { World } from "../world";
import type { NewNode } from "./newNode";

let world: World;
let node: NewNode;

// Timers are faked before the world is built, so that nothing it schedules can land on a real
// timer.
beforeEach(() => {
  vi.useFakeTimers();
  world = new World();
  scenes.newHomePluggedIn(world);
  node = world.newNodes[0] as NewNode;
});
afterEach(() => {
  world.end();
  vi.useRealTimers();
});

/**
 * `node` is looked up at each call, so these helpers follow the one that `beforeEach` has just
 * set.
 */
const ask = (action: string, request: unknown = {}) => node.router.answer(action, request, true);
const read = async (action: string) => (await ask(action)).output;
/**
 * The async variant also lets promises settle between timers. A join needs that, because it awaits
 * one sleep after another.
 */
const wait = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
const becomeParent = () => ask("/nodes/smartmode/SetDeviceMode", { mode: "Master" });

const pppoe = { wanType: "PPPoE", pppoeSettings: provider.pppoe };
const vlan = { wanTaggingSettings: { isEnabled: true, vlanTaggingSettings: { vlanID: provider.vlanID } } };

// Each row has a line, settings that must fail on it and settings that must work. The wrong ones
// for PPPoEWithVLAN are the right ones for plain PPPoE: only the VLAN tag is missing.
test.each([
  ["PPPoE", { ...pppoe, pppoeSettings: { ...provider.pppoe, password: "wrong" } }, pppoe],
  ["PPPoEWithVLAN", pppoe, { ...pppoe, ...vlan }],
  ["Static", { wanType: "DHCP" }, { wanType: "Static", staticSettings: provider.static }],
] as const)("a %s line gives internet only with the provider's settings", async (kind, wrong, right) => {
  orders.lineIs(world, { kind });
  const statuses = [];
  for (const settings of [wrong, right]) {
    await ask("/router/SetWANSettings", { mtu: 0, ...settings });
    await wait(10);
    statuses.push(await read("/nodes/setup/GetInternetConnectionStatus"));
  }
  expect(statuses).toEqual([
    { connectionStatus: "NoInternetConnection" },
    { connectionStatus: "InternetConnected" },
  ]);
});

test("a node becomes the parent once, and not while it starts up", async () => {
  orders.nodeRestarts(world, { seconds: 1 });
  // The restart takes 1 second, so after 2 the node has power again but is still starting up.
  // After 15 more it accepts the mode.
  await wait(2);
  const results = [(await becomeParent()).result];
  await wait(15);
  results.push((await becomeParent()).result, (await becomeParent()).result);
  expect(results).toEqual(["_ErrorNotReady", "OK", "ErrorAlreadyMaster"]);
});

test("a provisioned node is relayed while unconfigured, and loses the factory password as the parent", async () => {
  const { cloud } = world;
  const { access_token } = cloud.sessions.open(cloud.addAccount("new@example.com", "Harbour-2026!"));
  const headers = { Authorization: access_token };
  // Without a body `JSON.stringify` gives undefined, so a GET sends none. `more` is merged last
  // and could replace the Authorization header.
  const call = async (method: "GET" | "POST", path: string, body?: unknown, more = {}) => {
    const request = { method, url: `https://${cloud.host}${path}`, body: JSON.stringify(body), timeout: 0 };
    return JSON.parse((await cloud.receive({ ...request, headers: { ...headers, ...more } })).body);
  };
  const provisions = "/device-service/rest/deviceprovisions";
  const { provision } = await call("POST", provisions, {
    provision: { network: { routerSerialNumber: node.serialNumber } },
  });
  const status = async () => (await call("GET", `${provisions}/${provision.provisionId}`)).provision.status;
  const relayed = () =>
    call(
      "POST",
      "/VREX/",
      {},
      {
        "X-Vantrel-Network-Id": node.router.networkId,
        "X-VREX-Action": "/core/IsAdminPasswordDefault",
      },
    );

  // Ordered before the start, because it applies to the next provisioning only.
  orders.provisionGoes(world, { reachedAfter: 40 });
  await ask("/nodes/setup/StartCloudProvisioning", provision);
  expect((await ask("/nodes/setup/StartCloudProvisioning", provision)).result).toMatch("AlreadyRunning");
  expect(await status()).toBe("0");
  await wait(10);
  // Being provisioned and being reachable are separate: after 10 seconds the status has changed,
  // but the relay does not know the node until the ordered 40 seconds are over.
  expect([await status(), (await relayed()).result]).toEqual(["3", "_ErrorUnknownTarget"]);
  await wait(40);
  expect((await relayed()).output).toEqual({ isAdminPasswordDefault: true });

  await becomeParent();
  await wait(1);
  expect((await relayed()).output).toEqual({ isAdminPasswordDefault: false });
  // The factory password is gone, yet the node does not count the new one as chosen by the user.
  expect(await read("/nodes/setup/IsAdminPasswordSetByUser")).toEqual({ isAdminPasswordSetByUser: false });
});

test("the setup Wi-Fi leads to no cloud while the node warns of its factory settings", async () => {
  orders.phoneJoinsSetupWifi(world);
  const request = {
    method: "GET",
    url: `https://${world.cloud.host}/images/online.png`,
    headers: {},
    timeout: 0,
  } as const;
  // A new node starts with the warning on. The same request is sent again below, so only the
  // switched-off warning can explain the different outcome.
  await expect(world.carry(request, world.phone.wifi)).rejects.toThrow("offline");
  await ask("/core/SetUnsecuredWiFiWarning", { enabled: false });
  expect((await world.carry(request, world.phone.wifi)).status).toBe(200);
});

test("of two networks with one name the phone keeps to the old router's, until that is unplugged", async () => {
  scenes.oldRouterRunsOn(world);
  const { phone, router: old } = world;
  const passphrase = old.networks[0]?.passphrase as string;
  // The new node takes over the old router's name and passphrase, so the phone could join either
  // of them.
  const simpleWiFiSettings = [
    { band: "2.4GHz", ssid: old.networkName, security: "WPA2-Personal", passphrase },
  ];
  orders.phoneJoinsSetupWifi(world);
  await ask("/nodes/setup/SetSimpleWiFiSettings", { simpleWiFiSettings });
  await wait(10);
  // The name is the same before and after, so only `routersOn` tells which router the phone is
  // using.
  expect([phone.wifi, world.routersOn(phone.wifi)]).toEqual([old.networkName, [old]]);
  scenes.routerDies(world);
  expect([phone.wifi, world.routersOn(phone.wifi)]).toEqual([old.networkName, [node.router]]);
});

// A row is spread into arguments, hence the extra brackets: `[[]]` passes an empty list as `more`.
test.each([[[]], [["oldRouterRunsOn"]]] as const)(
  "a phone that strays from a node's Wi-Fi comes back by itself (%j)",
  async (more) => {
    playScenes(world, more);
    orders.phoneJoinsSetupWifi(world);
    orders.phoneStrays(world);
    expect(world.phone.wifi).toBe(more.length > 0 ? "Old Harbour" : undefined);
    // Straying lasts 5 seconds unless the order says otherwise, so 6 are enough for the return.
    await wait(6);
    expect(world.phone.wifi).toBe(node.label.name);
  },
);

test("simple Wi-Fi settings that are refused change no radio", async () => {
  const band = (band: string, passphrase: string) => ({
    band,
    ssid: "Ours",
    security: "WPA2-Personal",
    passphrase,
  });
  // The first band is valid and the second passphrase too short. The name must stay as it was,
  // which shows that the first band is not applied before the second is checked.
  const simpleWiFiSettings = [band("2.4GHz", "long enough"), band("5GHz", "short")];
  const { result } = await ask("/nodes/setup/SetSimpleWiFiSettings", { simpleWiFiSettings });
  expect([result, node.router.networkName]).toEqual(["ErrorInvalidPassphrase", node.label.name]);
});

test("a join fails unless the parent's server has the node's PIN", async () => {
  await becomeParent();
  const child = world.newNodes[1] as NewNode;
  // A node's PIN is drawn from 10000000 upwards, so this one can never match by chance.
  await ask("/nodes/plyvo/StartPlyvoServer", { pin: "00000000", deviceID: child.deviceID });
  await child.router.answer("/nodes/plyvo/StartPlyvoClient", await read("/nodes/plyvo/GetSetupAP"), true);
  // With the usual timing the join fails after 3 + 20 = 23 seconds, at the end of its first phase.
  // No `idleAfter` is set, so the status stays "Failed".
  await wait(120);
  expect(child.join?.status).toMatchObject({ slaveSetupProgress: "Failed" });
  expect(node.router.devices.nodes).toHaveLength(1);
});

test("in the newcomer's home the household does what the screens ask", async () => {
  // This test needs nodes without power, so it replaces the prepared world. The old one is ended
  // here, and `afterEach` ends the new one.
  world.end();
  world = new World();
  scenes.newHome(world);
  const shows = async (screen: string) => {
    await world.phone.exec("MintPlugin", "logView", [`vantrel_nodes_setup/${screen}`]);
    // Covers the 1.5 seconds after which the household acts on a screen, and what its action sets
    // off.
    await wait(8);
    return world.newNodes.map(({ router }) => `${router.state} ${router.line}`);
  };
  expect(await shows("plugNode")).toEqual(["on Disconnected", "off Disconnected"]);
  expect(await shows("connectModem")).toEqual(["on Connected", "off Disconnected"]);
  // The second node has power now but stays disconnected, as the modem's only cable is in the
  // first.
  expect(await shows("moreNodes")).toEqual(["on Connected", "on Disconnected"]);
  await shows("tmpWifiSetup");
  expect(world.phone.wifi).toBe("_VantrelSetup001");
});

// A cable in a port is not enough: in the last row port 2 is connected, but the node finds no WAN
// there.
test.each([
  [{ count: 0 }, "NoPortConnected", []],
  [{ count: 2 }, "InternetConnected", [1, 2]],
  [{ count: 1, port: 2 }, "NoWANConnection", [2]],
] as const)("with the cables %j a node says %s", async (cables, connectionStatus, ports) => {
  orders.cablesAre(world, cables);
  await wait(10);
  const { portConnectionStatus } = (await read("/nodes/setup/GetPortConnectionStatus")) as {
    portConnectionStatus: Port[];
  };
  const connected = portConnectionStatus.filter(({ connectionState }) => connectionState === "Connected");
  expect(connected.map(({ portId }) => portId)).toEqual(ports);
  expect(await read("/nodes/setup/GetInternetConnectionStatus")).toEqual({ connectionStatus });
});

// A single refusal is used up by the first request, while a refusal for good also answers the
// second.
test.each([
  [false, ["denied_once", "authorized"]],
  [true, ["denied_always", "denied_always"]],
])("a user who refuses (for good: %s) answers %j", async (forGood, answers) => {
  orders.userRefuses(world, { what: "bluetooth", forGood });
  const request = () => world.phone.exec("BluetoothLePlugin", "requestAuthorization", []);
  expect([await request(), await request()]).toEqual(answers);
});

test("a child that restarts in its last phase joins all the same, and may be listed late", async () => {
  await becomeParent();
  const child = world.newNodes[1] as NewNode;
  orders.joinGoes(world, { backhaul: "restarts", listedAfter: 300 });
  await ask("/nodes/plyvo/StartPlyvoServer", { pin: child.pin, deviceID: child.deviceID });
  await child.router.answer("/nodes/plyvo/StartPlyvoClient", await read("/nodes/plyvo/GetSetupAP"), true);
  // The last phase begins after 3 + 20 + 6 + 20 + 12 = 61 seconds and restarts the child, which
  // then boots for 45. At 70 it is still off.
  await wait(70);
  expect(child.router.state).toBe("off");
  await wait(200);
  // The join ended at about 76 seconds, so the child is configured by now. The parent lists it 300
  // seconds later, at about 376, which the next wait passes.
  expect([child.isUnconfigured, node.router.devices.nodes.length]).toEqual([false, 1]);
  await wait(200);
  expect(node.router.devices.nodes).toHaveLength(2);
});
