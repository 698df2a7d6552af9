/*
 * Runs the app against a simulated home and checks which routers a search finds, which one the app
 * then talks to, and what it asks on the way. `start` boots the app, lets its first search pass
 * and wipes what that left, so that later counts begin at zero. `search` drives one search to its
 * end; then `found` reads the manageable routers and `actions` the requests sent. A test shapes
 * the world through `arrange` before the app starts, or directly between two searches. The helpers
 * read the shared `app`, so it must be started before they are called.
 */
import { expect, test, vi } from "vitest";
import { harbourHome } from "../../../simulator/home";
import { Router } from "../../../simulator/router/router";
import type { World } from "../../../simulator/world";
import { admin } from "../../../testing/account";
import type { StartOptions } from "../../../testing/arrange";
import { type App, startApp } from "../../../testing/startApp";
import type { VrexClient } from "../../corvex-lib/corvex-vrex/client";
import type { HttpRequest } from "../../plugins/http-client/definitions";
import { sleep } from "../../runtime/sleep";
import type { SearchOptions } from "./types";

let app: App;
let vrex: VrexClient;

/** The search of the app's own start is over and forgotten. */
async function start(options?: StartOptions) {
  app = await startApp(options);
  ({ vrex } = await import("../../corvex-lib/corvex-vrex"));
  await app.wait(20);
  app.sandbox.discoveredRouters.clear();
  // Emptied in place: `actions` and the tests read this same array, and must see only what is sent
  // from here on.
  app.sent.length = 0;
  app.world.log.clear();
  return { ...app.sandbox, world: app.world };
}

/** Another router in the house, by cable behind the first one */
function addRouter(world: World, address: string, serialNumber: string, set: Partial<Router> = {}): Router {
  const home = harbourHome();
  home.router.address = address;
  home.wifi.name = `Wi-Fi of ${serialNumber}`;
  // The one node is the router itself, so its serial number is what `found` and
  // `getLocalSerialNumber` report.
  home.nodes = [{ name: "Attic", modelNumber: "QX300", serialNumber }];
  delete home.owner;
  const router = Object.assign(new Router(world, home), { uplink: world.router, ...set });
  world.routers.push(router);
  return router;
}

/** Runs a search to its end and tells how long that took. */
async function search(options?: SearchOptions): Promise<number> {
  const begin = Date.now();
  await app.finish(app.sandbox.discoveredRouters.search(options));
  return Date.now() - begin;
}

/**
 * The order is that of `getAdminable`: the phone's gateway first, the others as they were added.
 * Tests that do not care about it sort.
 */
const found = () => app.sandbox.discoveredRouters.getAdminable().map(({ info }) => info.serialNumber);
/**
 * Cuts everything up to the last "/vrex", which leaves for example "/core/GetDeviceInfo". A
 * request without the header gives an empty string.
 */
const actionOf = ({ headers }: HttpRequest) => headers["X-VREX-Action"]?.replace(/.*\/vrex/, "") ?? "";
const actions = () => app.sent.map(actionOf);

test("finds the router at home within a second, and knows what it is", async () => {
  const { discoveredRouters } = await start();
  expect(await search()).toBeLessThan(1000);
  expect(discoveredRouters.getLocal()).toMatchObject({
    service: { ip: "192.168.1.1", name: "master", isConfigured: true, communicationScheme: "https" },
    info: { serialNumber: "47A1C0003001", isNodes: true, isAdminable: true },
  });
  expect(discoveredRouters.isBehindConfiguredDevice()).toBe(true);
  // The transaction holds the setup reads. `inspect` starts them before it asks for the mode and
  // awaits them last, hence this order. As the mode is answered, the device list is not read.
  expect(actions()).toEqual(["/core/GetDeviceInfo", "/core/Transaction", "/nodes/smartmode/GetDeviceMode"]);
});

test("of two routers the one that waits to be set up comes first, until the user picks another", async () => {
  const { discoveredRouters, world } = await start({
    arrange: (world) => {
      addRouter(world, "192.168.1.40", "B").account.isSetByUser = false;
    },
  });
  await search();
  expect(found().sort()).toEqual(["47A1C0003001", "B"]);
  // The gateway heads the list of manageable routers, but `#choose` looks for an unconfigured one
  // before it takes the first, so B wins.
  expect(discoveredRouters.getLocal()).toMatchObject({
    info: { serialNumber: "B" },
    service: { isConfigured: false },
  });
  discoveredRouters.setLocal(world.router.address);
  expect(discoveredRouters.getLocalSerialNumber()).toBe("47A1C0003001");
  // What answers later joins the list, and does not take the place of the choice.
  await search();
  expect(discoveredRouters.getLocalSerialNumber()).toBe("47A1C0003001");
  // The router of a stored sign-in counts only once somebody is signed in.
  expect(discoveredRouters.matchSerial("B")).toBe(true);
  expect(discoveredRouters.getLocalSerialNumber()).toBe("47A1C0003001");
  app.sandbox.authentication.setLoggedIn("local");
  expect(discoveredRouters.getLocalSerialNumber()).toBe("B");
  expect(discoveredRouters.matchSerial("elsewhere")).toBe(false);
});

test("a router that is not a mesh is set up when it no longer warns of its open Wi-Fi", async () => {
  const { discoveredRouters, world } = await start({
    arrange: ({ router }) => {
      for (const service of [...router.services])
        if (service.startsWith("/nodes/")) router.services.delete(service);
      // Without "/nodes/" services only this warning tells the state: `enabled` true makes
      // `isConfigured` false. Being no mesh is enough to be manageable.
      router.settings.unsecuredWiFiWarning = true;
    },
  });
  await search();
  expect(discoveredRouters.getUnconfigured()?.info).toMatchObject({ enabled: true, isAdminable: true });
  world.router.settings.unsecuredWiFiWarning = false;
  await search({ useCache: false });
  expect(discoveredRouters.getUnconfigured()).toBeUndefined();
  expect(found()).toHaveLength(1);
});

test.each(["today's", "older"])(
  "child nodes are no routers to talk to, with %s firmware",
  async (firmware) => {
    await start({
      arrange: (world) => {
        // The child answers where the home's device list places its second node, so the parent's
        // list can give it away when the child cannot tell its mode.
        const address = world.router.devices.nodes[1]?.connections[0]?.ipAddress ?? "";
        const child = addRouter(world, address, "child");
        child.settings.deviceMode = "Slave";
        if (firmware === "older") {
          // Without this service the mode stays unknown, and `inspect` falls back to the device
          // list to learn who is a child.
          for (const router of world.routers) router.services.switch("/nodes/smartmode/SmartMode", false);
        }
      },
    });
    await search();
    expect(found()).toEqual(["47A1C0003001"]);
    expect(app.sent.every(({ url }) => url.startsWith("https:"))).toBe(true);
  },
);

test("a parent that is not the phone's gateway stays one, whoever calls it a child", async () => {
  await start({
    arrange: (world) => {
      const other = addRouter(world, "192.168.1.40", "B");
      // Now the home router has to go by its device list, and the loop below makes that list call
      // B's address a child. B still tells its own mode, and that counts for more.
      world.router.services.switch("/nodes/smartmode/SmartMode", false);
      for (const connection of world.router.devices.nodes[1]?.connections ?? [])
        connection.ipAddress = other.address;
    },
  });
  await search();
  expect(found()).toEqual(["47A1C0003001", "B"]);
});

test("an old router may know only HTTP", async () => {
  const { discoveredRouters } = await start({
    arrange: ({ router }) => {
      // Set before the app starts, so this serial number was never seen on HTTPS. Otherwise
      // `identify` would drop the HTTP answer and insist on HTTPS.
      router.scheme = "http";
    },
  });
  await search();
  expect(discoveredRouters.getLocal()?.service.communicationScheme).toBe("http");
  expect(vrex.getOptions().route).toMatchObject({ address: "192.168.1.1", scheme: "http" });
});

test("a router seen on HTTPS stays there: a failed step is repeated, and no other is asked in the clear", async () => {
  const { world, discoveredRouters } = await start();
  world.staging.add("/core/IsAdminPasswordDefault", { cut: "request" });
  await search();
  expect(found()).toHaveLength(1);
  expect(app.sent.filter(({ url }) => url.startsWith("http:"))).toEqual([]);

  // Somebody answers in its name, in the clear.
  world.router.scheme = "http";
  await search({ useCache: false });
  expect(discoveredRouters.getLocal()).toBeUndefined();
  // HTTPS fails, so `identify` tries HTTP once. The serial number that comes back is known from
  // HTTPS, so it asks there again, fails, and nothing further goes out in the clear.
  const inTheClear = app.sent.filter(({ url }) => url.startsWith("http:"));
  expect(inTheClear.map(actionOf)).toEqual(["/core/GetDeviceInfo"]);
  expect(inTheClear[0]?.headers["X-VREX-Authorization"]).toBeUndefined();
});

test("the router of the sign-in is only asked whether it is still there, and whether it belongs to an account", async () => {
  const { discoveredRouters, world } = await start({ credentials: admin });
  await search();
  // Only the map is emptied. `clear` would also drop `activeRouter` and the stored routers, and
  // then the search would have to identify the router from the start.
  discoveredRouters.verified.clear();
  app.sent.length = 0;
  expect(await search()).toBeLessThan(200);
  expect(actions()).toEqual(["/ownednetwork/IsOwnedNetwork", "/core/Transaction"]);
  expect(discoveredRouters.activeRouter?.info.serialNumber).toBe("47A1C0003001");

  // Another one stands in its place.
  world.router.node.serialNumber = "new";
  await search();
  expect(found()).toEqual(["new"]);
});

test("a search in vain ends in time, for all who wait, and the next one asks again", async () => {
  const { world, globalEvent, discoveredRouters } = await start();
  const ends = vi.fn();
  globalEvent.on("endDiscovery", ends);
  world.router.state = "silent";
  // Both calls share one search, so its end is announced once and releases both.
  await app.finish(Promise.all([discoveredRouters.search(), discoveredRouters.search()]), 20);
  expect(ends).toHaveBeenCalledTimes(1);
  expect(found()).toEqual([]);
  world.router.comeBack();
  world.router.state = "on";
  await search();
  expect(found()).toHaveLength(1);
});

test("what was asked on the network before counts no more", async () => {
  const { world, discoveredRouters } = await start();
  // The first search asks at about 0 s and gets its answer at about 1.5 s. The second starts at
  // 0.5 s and is over long before that.
  world.staging.add("/core/GetDeviceInfo", { delay: 1500 });
  const before = discoveredRouters.search();
  await app.wait(0.5);
  const after = discoveredRouters.clearAndSearch({ gatewayOnly: true });
  await app.wait(0.2);
  await Promise.all([before, after]);
  const known = discoveredRouters.getLocal();
  await app.wait(5);
  expect(known).toBeDefined();
  // The same object, not just an equal one: the late answer must not have replaced the entry.
  expect(discoveredRouters.getLocal()).toBe(known);
});

test("a late answer does not end the next search, whose network is slow to come up", async () => {
  const { world, discoveredRouters } = await start();
  const { networkManager } = await import("../../plugins/network-manager");
  // Bound before the spy takes its place; looked up later, the name would lead back to the mock.
  const readGateway = networkManager.refreshGatewayIPAddress.bind(networkManager);
  // The error arrives at about 1.5 s. The second search, begun at 1 s, waits for the gateway until
  // 2 s and has asked nobody yet, so it could easily be taken for finished.
  world.staging.add("/core/GetDeviceInfo", { delay: 1500, result: "ErrorOdd" });
  void discoveredRouters.search();
  await app.wait(1);
  vi.spyOn(networkManager, "refreshGatewayIPAddress").mockImplementation(() => sleep(1000).then(readGateway));
  await app.finish(discoveredRouters.clearAndSearch());
  expect(found()).toHaveLength(1);
});

test("without Wi-Fi nobody is asked", async () => {
  const { connectivity, world } = await start({ credentials: admin });
  world.phone.leave();
  // The app goes by the connection type it last read, so it has to read it again after the phone
  // has left.
  await connectivity.setNavigatorConnectionType();
  expect(await search()).toBeLessThan(100);
  expect(app.sent).toEqual([]);
});

// `before` holds while the search notes the router's services, `now` when the question is asked.
// After an update the noted list is out of date, so the old question goes first and the new one
// follows.
test.each([
  { firmware: "today's", before: true, now: true, asks: ["IsOwnedNetwork"] },
  { firmware: "older", before: false, now: false, asks: ["GetOwnedNetworkID"] },
  { firmware: "just updated", before: false, now: true, asks: ["GetOwnedNetworkID", "IsOwnedNetwork"] },
])("asks $firmware firmware to whom the router belongs", async ({ before, now, asks }) => {
  const { discoveredRouters, world } = await start();
  world.router.services.switch("/ownednetwork/OwnedNetwork2", before);
  await search();
  world.router.services.switch("/ownednetwork/OwnedNetwork2", now);
  app.sent.length = 0;
  const answer = discoveredRouters.checkIfOwned();
  await app.wait(10);
  expect((await answer).info).toMatchObject({ isOwnedNetwork: true, ownedNetworkID: "harbour-home-1" });
  const questions = actions().filter((action) => action.startsWith("/ownednetwork"));
  expect(questions).toEqual(asks.map((name) => `/ownednetwork/${name}`));
});

test("the list of devices tells more of the known router, once", async () => {
  const { discoveredRouters } = await start({ credentials: admin });
  await search();
  // The second search finds the router unchanged and makes it `activeRouter`. Without that,
  // `updateCachedDevice` has no router and does nothing.
  await search();
  app.sent.length = 0;
  for (let time = 0; time < 2; time++) {
    const update = discoveredRouters.updateCachedDevice();
    await app.wait(1);
    await update;
  }
  expect(actions()).toEqual(["/core/GetDeviceInfo", "/devicelist/GetDevices"]);
  // Only the entry of the router itself is kept, the authority at its own address; the home's
  // child nodes stay out.
  expect(Object.keys(discoveredRouters.getLocal()?.info.nodeList ?? {})).toEqual(["47A1C0003001"]);
});

const asked = () =>
  app.world.log.entries
    .filter(
      ({ what, detail }) =>
        what === "receiveWebViewData" && (detail as { type: string }).type === "discovery",
    )
    .map(({ detail }) => detail);

test("an iPhone's host looks for routers: one request for all, and one answer", async () => {
  const { discoveredRouters, world } = await start({ platform: "iPhone" });
  await Promise.all([discoveredRouters.search(), discoveredRouters.search()]);
  // The second call used up number 1 without sending anything, which is why the next request below
  // carries 2.
  expect(asked()).toEqual([{ type: "discovery", command: "search", id: 0 }]);
  expect(app.sent).toEqual([]);
  expect(found()).toEqual(["47A1C0003001"]);
  expect(discoveredRouters.isBehindConfiguredDevice()).toBe(true);

  // A host that never answers, or answers somebody else
  world.phone.host.hasScreens = true;
  const silent = discoveredRouters.search();
  await app.wait(19);
  // The request under way is number 2, so this answer is ignored. Were it taken, its empty results
  // would clear the list and end the search.
  world.phone.host.send("discoveryResults", { id: 7, results: {} });
  expect(discoveredRouters.discoveryStarted).toBe(true);
  await app.wait(1.1);
  await silent;
  // Running out of time ends the search without `#show`, and only that replaces the list, so the
  // earlier router remains.
  expect(found()).toEqual(["47A1C0003001"]);
  expect(asked().at(-1)).toMatchObject({ id: 2 });

  world.phone.leave();
  await app.sandbox.connectivity.setNavigatorConnectionType();
  await search();
  // Still the requests 0 and 2: off Wi-Fi the search shows an empty result at once and leaves the
  // host alone.
  expect(asked()).toHaveLength(2);
  expect(found()).toEqual([]);
});

test("a parent that cannot tell its role is known by its announcement, also after it was asked as the gateway", async () => {
  const { world } = await start();
  // With both refused, neither mode nor device list tells the role. What remains is the announced
  // name: "master" in it makes the router manageable.
  for (const action of ["/nodes/smartmode/GetDeviceMode", "/devicelist/GetDevices"]) {
    world.staging.add(action, { result: "_ErrorUnauthorized", times: "always" });
  }
  await search();
  expect(found()).toEqual(["47A1C0003001"]);
});

test("an iPhone that joins the home's Wi-Fi while the app starts finds the router", async () => {
  const arrange = ({ phone, clock }: World) => {
    phone.leave();
    clock.after(1000, () => phone.joinAsUser("Harbour Home"));
  };
  // Not through `start`, which would wait out and forget the very search that matters here. The
  // phone joins after one second, so the search must read the connection anew before it decides
  // that there is no Wi-Fi.
  app = await startApp({ signedIn: "local", platform: "iPhone", arrange, atOnce: true });
  await app.until("Harbour Home is Online", 40);
});
