import { cloudScenes } from "./cloud/scenes";
import { contentScenes } from "./features/content";
import { contentFilterScenes } from "./features/contentFilter";
import { driveScenes } from "./features/drives";
import { firmwareScenes } from "./features/firmware";
import { internetScenes } from "./features/internet";
import { meshScenes } from "./features/mesh";
import { motionScenes } from "./features/motion";
import { unpackOlderRouter } from "./features/olderRouter";
import { parentalScenes } from "./features/parentalControls";
import { radioScenes } from "./features/radios";
import { trafficScenes } from "./features/traffic";
import { harbourHome } from "./home";
import { setupScenes } from "./nodes/scenes";
import { iPhone } from "./phone/phone";
import { Router } from "./router/router";
import { usualServices } from "./router/services";
import { fails, type Scene, services } from "./scene";
import type { World } from "./world";

/** Services that add reads to the start-up or change what is written. */
const optional = [
  "/core/Core3",
  "/core/Core4",
  "/core/Core7",
  "/diagnostics/ScheduledReboot",
  "/homekit/HomeKit",
  "/lvvp/LVVP",
  "/networksecurity/NetworkSecurity",
  "/networksecurity/NetworkSecurity3",
  "/nodes/healthcheck/HealthCheckManager",
  "/nodes/smartmode/SmartMode",
  "/powertable/PowerTable",
  "/qos/QoS",
  "/routerleds/RouterLEDs3",
  "/routerleds/RouterLEDs4",
  "/wirelessap/DynamicFrequencySelection",
  "/wirelessap/MultiLinkOperation",
  "/wirelessscheduler/WirelessScheduler",
];

const lockRecovery =
  (hours: number): Scene =>
  ({ router: { recovery } }) => {
    recovery.lockoutHours = hours;
    while (recovery.lockedUntil === undefined) recovery.check("00000");
  };

function addLighthouse(world: World, address: string): Router {
  const home = harbourHome();
  home.wifi = { name: "Lighthouse", password: "keep-the-light-on" };
  home.router = {
    address,
    adminPassword: "Lighthouse-1874!",
    passwordHint: "The tower, and when it was built",
    recoveryKey: "31415",
  };
  home.nodes = [{ name: "Tower", modelNumber: "QX300", serialNumber: "47A1C0009001" }];
  home.devices = home.devices
    .filter(({ isPhone }) => isPhone)
    .map((phone) => ({ ...phone, isOffline: true }));
  delete home.owner;
  const router = new Router(world, home);
  world.routers.push(router);
  return router;
}

/** States of the home worth coming back to, by name. */
export const scenes = {
  // The home and its line
  modemUnplugged: ({ router }) => {
    router.isCablePlugged = false;
  },
  officeOffline: ({ router }) => router.devices.setPresent("Office", false),
  /** The node is still there for 30 seconds. */
  officeFades: ({ router, clock }) =>
    void clock.after(30_000, () => router.devices.setPresent("Office", false)),
  routerDies: ({ router }) => router.restart(Number.POSITIVE_INFINITY),
  /** After each restart */
  slowToStart: ({ router: { timing } }) => {
    Object.assign(timing, { restart: 25_000, wan: 60_000, reads: 40_000, tokens: 30_000, clock: 2000 });
  },
  /** Somebody else's router, on a Wi-Fi of its own and, like all of its make, at the home's address */
  neighbour: (world) => void addLighthouse(world, world.router.address),
  /** The same router, plugged into the home's network */
  secondRouter: (world) => {
    addLighthouse(world, "192.168.7.1").uplink = world.router;
  },

  /** Takes effect when the page loads next. */
  iPhone: ({ phone }) => {
    phone.device = iPhone;
  },

  // What the router offers
  noOptionalService: services(Object.fromEntries(optional.map((service) => [service, false]))),
  everyService: services(
    Object.fromEntries([...usualServices, ...optional].map((service) => [service, true])),
  ),
  withoutCore7: services({ "/core/Core7": false }),
  withoutRouter5: services({ "/router/Router5": false }),
  bothLedServices: services({ "/routerleds/RouterLEDs3": true, "/routerleds/RouterLEDs4": true }),
  oldHealthCheck: services({
    "/nodes/healthcheck/HealthCheckManager": false,
    "/healthcheck/HealthCheckManager": true,
  }),
  withoutNodesConnections: services({ "/nodes/networkconnections/NodesNetworkConnections": false }),
  /** One router by itself, not a mesh */
  plainRouter: ({ router }) => {
    for (const service of [...router.services])
      if (service.startsWith("/nodes/")) router.services.delete(service);
    router.node.modelNumber = "RK5500";
    const [parent, ...children] = router.devices.nodes;
    for (const { deviceID } of children) router.devices.setPresent(deviceID, false);
    router.devices.deleteOffline(children.map(({ deviceID }) => deviceID));
    delete parent?.nodeType;
  },
  /** A single router out of its box, which its own web wizard sets up */
  olderRouter: (world): void => {
    scenes.plainRouter(world);
    unpackOlderRouter(world);
  },

  // Members of the start-up transaction that fail
  nilText: fails("/router/GetLANSettings", { error: 'attempt to index a "nil" value' }),
  wrongArguments: fails("/firewall/GetPortRangeForwardingRules", { error: "unexpected number of arguments" }),
  wanSchedule: fails("/parentalcontrol/GetParentalControlSettings", { error: 'output "wanSchedule" failed' }),
  badArgument: fails("/locale/GetTimeSettings", { error: "bad argument #1" }),
  unknownAction: fails("/router/GetIPv6Settings", { error: "Unknown action URI" }),
  qosFails: fails("/qos/GetQoSSettings", { error: "qos: no such table" }),
  wanStatusFails: fails("/router/GetWANStatus", { result: "_ErrorUnexpected" }),

  // The device list
  devicesNeverAnswer: fails("/devicelist/GetDevices", { silent: true }),
  devicesAnswerLate: fails("/devicelist/GetDevices", { delay: 25_000 }),
  noDevices: fails("/devicelist/GetDevices", { result: "OK", output: { revision: 0, devices: [] } }),
  /** Only the router's connections tell who is on Wi-Fi. */
  listWithoutWifi: ({ router: { devices } }) => {
    const list = devices.list.bind(devices);
    devices.list = (since) =>
      JSON.parse(JSON.stringify(list(since)), (name, value) => (name === "wireless" ? undefined : value));
  },
  /** One laptop that the router takes for two, one phone that has used five addresses */
  manyInterfaces: ({ router: { devices } }) => {
    devices.add({ name: "Maya's laptop", kind: "laptop-pc", system: "Linux", wired: true });
    const phone = devices.find("Old phone");
    for (let number = 1; number <= 4; number++) {
      phone?.knownInterfaces.push({ macAddress: `06:5E:A1:00:00:0${number}`, interfaceType: "Wireless" });
    }
  },

  // A clock that is wrong
  clock30MinutesOff: ({ router }) => {
    router.clockError = 30 * 60_000;
  },
  clock31MinutesOff: ({ router }) => {
    router.clockError = 31 * 60_000;
  },

  // Signing in
  accountLocked: ({ router: { account } }) => {
    while (!account.isLocked) account.fail();
  },
  recoveryLocked: lockRecovery(25.5),
  recoveryLockedForever: lockRecovery(Number.POSITIVE_INFINITY),
  ...cloudScenes,
  ...contentFilterScenes,
  ...contentScenes,
  ...firmwareScenes,
  ...internetScenes,
  ...meshScenes,
  ...motionScenes,
  ...parentalScenes,
  ...setupScenes,
  ...driveScenes,
  ...trafficScenes,
  ...radioScenes,
} satisfies Record<string, Scene>;

export type SceneName = keyof typeof scenes;

/** Plays one scene, or several in their order. */
export function playScenes(world: World, names: SceneName | readonly SceneName[] = []): void {
  for (const name of [names].flat()) scenes[name](world, 1);
}
