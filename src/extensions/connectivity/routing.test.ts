/*
 * Starts the whole app in a simulated world and checks which router or cloud a request reaches,
 * which credentials it carries and what the app concludes about the router. `start` places the
 * phone on a Wi-Fi and lets the app settle; `way` then sends one request and describes it. Both
 * use the shared `app` and `vrex`, so `start` has to come before `way`. Simulated time moves
 * through `app.wait`, which is why many promises are created first and awaited later.
 */
import { expect, test, vi } from "vitest";
import { orders } from "../../../simulator/orders";
import type { World } from "../../../simulator/world";
import { admin, owner } from "../../../testing/account";
import type { StartOptions } from "../../../testing/arrange";
import { type App, startApp } from "../../../testing/startApp";
import type { VrexClient } from "../../corvex-lib/corvex-vrex/client";
import type { UserCredentials } from "./credentials";

let app: App;
let vrex: VrexClient;

async function start(credentials: UserCredentials, { wifi = "Harbour Home", scene = [] }: Place = {}) {
  // An empty name means no Wi-Fi at all, while leaving `wifi` out puts the phone on the home
  // network.
  const arrange = ({ phone }: World) => (wifi ? phone.joinAsUser(wifi) : phone.leave());
  app = await startApp({ credentials, scene, arrange });
  ({ vrex } = await import("../../corvex-lib/corvex-vrex"));
  await app.wait(20);
  // Requests from the start of the app are dropped, so the tests see only what they cause
  // themselves.
  app.sent.length = 0;
  return { ...app.sandbox, world: app.world };
}

interface Place {
  wifi?: string;
  scene?: StartOptions["scene"];
}

/** Where a request goes now, with which credentials, and how it ends */
async function way() {
  app.sent.length = 0;
  // Failures become plain strings as well, so a rejection during the wait below is already handled
  // and can be compared like an answer.
  const answer = vrex.send("/router/GetWANStatus", {}, { noCaching: true, noRetries: true }).then(
    () => "OK",
    (failure) => failure.result ?? failure.kind,
  );
  await app.wait(12);
  // Only the first request counts; if none was sent, the result is "nobody" with "none".
  const [request] = app.sent;
  const { "X-VREX-Authorization": atHome = "", Authorization: token } = request?.headers ?? {};
  // The first word names the scheme: "Basic abc" gives "Basic". Without that header the split
  // gives an empty string, and the other header decides between "cloud token" and "none".
  const credentials = atHome.split(" ")[0] || (token ? "cloud token" : "none");
  return { to: request ? new URL(request.url).hostname : "nobody", credentials, answer: await answer };
}

const cloud = "cloud.vantrel.example";
const neighbour = { wifi: "Lighthouse", scene: "neighbour" } as const;

test.each<
  [string, UserCredentials, Place, { to: string; credentials: string; answer: string; isLocal: boolean }]
>([
  ["the owner at home", owner, {}, { to: "192.168.1.1", credentials: "Token", answer: "OK", isLocal: true }],
  [
    "the owner in a café",
    owner,
    { wifi: "Quayside Café" },
    { to: cloud, credentials: "cloud token", answer: "OK", isLocal: false },
  ],
  [
    "the owner under way",
    owner,
    { wifi: "" },
    { to: cloud, credentials: "cloud token", answer: "OK", isLocal: false },
  ],
  [
    "the owner at a neighbour's",
    owner,
    neighbour,
    { to: cloud, credentials: "cloud token", answer: "OK", isLocal: false },
  ],
  ["the admin at home", admin, {}, { to: "192.168.1.1", credentials: "Basic", answer: "OK", isLocal: true }],
])("%s", async (_, credentials, place, { isLocal, ...expected }) => {
  // `isLocal` is split off from the expected row because `way` does not return it; it is compared
  // with the two flags of `connectivity` instead.
  const { connectivity } = await start(credentials, place);
  expect(await way()).toEqual(expected);
  expect(connectivity.isLocal).toBe(isLocal);
  expect(connectivity.isBehindRouter).toBe(isLocal);
});

test("what is known of the router stays when its owner comes home from a neighbour's", async () => {
  // Only the scene is given, so the phone starts at home with the neighbour's network within
  // reach, goes over to it and comes back.
  const { world } = await start(owner, { scene: "neighbour" });
  orders.phoneJoinsWifi(world, { name: neighbour.wifi });
  await app.wait(20);
  orders.phoneJoinsWifi(world);
  await app.wait(20);
  expect(app.sandbox.connectivity.isLocal).toBe(true);
  // Without it the menu would offer none of the router's optional features.
  expect(vrex.cache.deviceInfo?.serialNumber).toBe(owner.serialNumber);
});

test.each([
  ["the admin's password", admin],
  ["a token whose network is not chosen yet", { ...owner, networkId: undefined, serialNumber: undefined }],
])("a neighbour's router never gets %s", async (_, credentials) => {
  await start(credentials, neighbour);
  const { to, credentials: shown } = await way();
  // Only `shown` is matched; `to` is there to appear in the message when the test fails.
  expect({ to, shown }).not.toMatchObject({ shown: expect.stringMatching(/Basic|Token|cloud token/) });
  // `way` has emptied the list, so these are the requests of that one call. An empty list passes
  // as well, for then the neighbour's router received nothing.
  const neighbours = app.sent.filter(({ url }) => url.includes("192.168.1.1"));
  expect(
    neighbours.every(({ headers }) => !headers["X-VREX-Authorization"] && !headers["Authorization"]),
  ).toBe(true);
});

test("during a setup the router's password decides, and else the cloud is asked", async () => {
  const { connectivity, globalEvent } = await start(owner);
  globalEvent.emit("setupStarted");
  await connectivity.checkIfBehindRouter();
  // The owner's cloud sign-in alone does not make the router local during a setup, although the
  // phone is at home.
  expect(connectivity.isLocal).toBe(false);
  await connectivity.setCredentials({ adminPassword: "Harbour-2026!" });
  // The check is repeated because the password arrived after the first one; now the request goes
  // to the router with "Basic".
  await connectivity.checkIfBehindRouter();
  expect(await way()).toMatchObject({ to: "192.168.1.1", credentials: "Basic", answer: "OK" });
  globalEvent.emit("setupFinished");
  expect(app.sandbox.discoveredRouters.isSetup).toBe(false);
});

test("the router on the phone's network says whose it is", async () => {
  const { connectivity, world } = await start(owner);
  const serial = connectivity.checkForVrexRouter({ addToVrexCache: true });
  await app.wait(1);
  expect(await serial).toBe("47A1C0003001");
  expect(connectivity.isNodesRouter).toBe(true);
  expect(document.documentElement.classList.contains("vantrelNode")).toBe(true);

  // Its network is the one at home, so nobody need be asked whether it is online.
  const model = { getAt: () => "harbour-home-1", set: vi.fn() };
  app.sent.length = 0;
  // Forcing rules out a remembered status, so an answer without any request can only come from the
  // match with the owned network's id.
  expect((await connectivity.getRouterStatus(model, true)).status).toBe("online");
  expect(app.sent).toEqual([]);

  world.phone.leave();
  await connectivity.setNavigatorConnectionType();
  await expect(connectivity.checkForVrexRouter()).rejects.toMatchObject({ kind: "lost" });
});

test("a network of the account is online when its router answers the cloud", async () => {
  const { connectivity, world } = await start(owner, { wifi: "Quayside Café" });
  // No status is known at first, so the first question has to go out. Its result is stored here
  // through `set` and read back by `getAt`.
  const status: Record<string, unknown> = {};
  const model = {
    getAt: (path: string) => (path === "status" ? status["status"] : "harbour-home-1"),
    set(name: string, value: string) {
      status[name] = value;
    },
  };
  const ask = async (force?: boolean) => {
    const answer = connectivity.getRouterStatus(model, force);
    await app.wait(15);
    return (await answer).status;
  };
  expect(await ask()).toBe("online");
  world.router.restart(Number.POSITIVE_INFINITY);
  // The router is off by now, but the remembered "online" is given back without asking.
  expect(await ask()).toBe("online");
  // Forcing skips the remembered status; the request fails, and any failure counts as "offline".
  expect(await ask(true)).toBe("offline");
});

test("an iPhone's question about another network names the app, which its host's sign-in does not", async () => {
  app = await startApp({ signedIn: "cloud", platform: "iPhone" });
  // With the requests of the start removed, the first entry below belongs to the question about
  // the other network.
  app.sent.length = 0;
  await app.finish(app.sandbox.connectivity.isNetworkOnline("summer-house-1"));
  expect(app.sent[0]?.headers).toMatchObject({
    "X-Vantrel-Client-Type-Id": expect.stringMatching(/^.{36}$/),
  });
});

test("a router that is set up already has nothing to be set up", async () => {
  const { connectivity, world } = await start({});
  await expect(connectivity.checkIfConfigured()).rejects.toMatchObject({ error: "already configured" });
  // From here on the simulated router counts as not set up, and the same check must end the other
  // way.
  world.router.account.isSetByUser = false;
  // Search and check are both under way before time moves, so the check runs while the search is
  // still open.
  const search = app.sandbox.discoveredRouters.clearAndSearch();
  const check = connectivity.checkIfConfigured();
  await app.wait(5);
  await search;
  expect(await check).toMatchObject({ isUnconfigured: true });
});
