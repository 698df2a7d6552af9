/*
 * Starts the app against a simulated phone, routers and cloud, and checks which origins are sent a
 * password or a token. Each test puts its running app into the shared `app`, whose `sent` list
 * records the requests. `receivers` reduces that list to the origins that got a secret. Tests
 * about a restart or a change of network empty the list first, so that the rightful first sign-in
 * does not count. The tests at the end look at stored credentials, restarts and the cloud's
 * sessions instead.
 */
import { expect, test } from "vitest";
import { orders } from "../../../simulator/orders";
import type { World } from "../../../simulator/world";
import { admin, owner } from "../../../testing/account";
import type { StartOptions } from "../../../testing/arrange";
import { type App, startApp } from "../../../testing/startApp";
import type { UserCredentials } from "../connectivity/credentials";

let app: App;

const home = "https://192.168.1.1";
const cloud = "https://cloud.vantrel.example";
/**
 * Base64 hides the plain password, so a Basic header is found only by searching for the encoded
 * pair.
 */
const basic = btoa("admin:Harbour-2026!");

/** Where passwords and tokens went */
function receivers(): string[] {
  const { world, sent } = app;
  const isSecret = (text: string) =>
    text.includes("Harbour-2026!") || text.includes(basic) || /\b(access|refresh)-\d/.test(text);
  const open = sent.filter(({ headers, body = "" }) => isSecret(JSON.stringify(headers) + body));
  // An empty list of receivers proves something only if there was traffic. Without this, a start
  // that asked nobody would pass the cases that expect no receiver.
  expect(world.log.entries.length).toBeGreaterThan(0);
  // Repeated requests count once, and the order of sending does not matter. Digits sort before
  // letters, so expected lists name `home` before `cloud`.
  return [...new Set(open.map(({ url }) => new URL(url).origin))].sort();
}

/** A start with a stored sign-in, and what follows it */
async function start(options: StartOptions): Promise<void> {
  app = await startApp(options);
  await app.wait(5);
}

const toNeighbour = (world: World) => {
  orders.scene(world, { name: "neighbour" });
  orders.phoneJoinsWifi(world, { name: "Lighthouse" });
};

// The last column is the complete list, so one more receiver fails the case. The neighbour's
// router answers at the same address as the one at home: `[]` means that the password was held
// back although the address was right.
test.each<[string, UserCredentials, (world: World) => void, string[]]>([
  ["at home, with the password", admin, () => {}, [home]],
  ["at home, with the account", owner, () => {}, [home, cloud]],
  ["elsewhere, with the account", owner, orders.phoneLeavesWifi, [cloud]],
  ["at a neighbour's with the same router, with the password", admin, toNeighbour, []],
  ["at a neighbour's with the same router, with the account", owner, toNeighbour, [cloud]],
])("secrets go only to their own router and to the cloud: %s", async (_, credentials, arrange, expected) => {
  await start({ credentials, arrange });
  expect(receivers()).toEqual(expected);
});

test.each([
  ["password", admin, [], false],
  ["account", owner, [cloud], "cloud"],
] as const)(
  "a router that was seen on HTTPS gets no %s over HTTP",
  async (_, credentials, expected, loggedIn) => {
    await start({ credentials });
    app.world.router.scheme = "http";
    // The first start rightly sent its secrets over HTTPS. Only what the restart sends may count.
    app.sent.length = 0;
    await app.restart();
    await app.wait(30);
    expect(receivers()).toEqual(expected);
    expect(app.sandbox.authentication.loggedIn).toBe(loggedIn);
  },
);

test("an old router that only knows HTTP can still be opened", async () => {
  // The scheme is set before the first start, so this router was never seen on HTTPS, and the
  // password may travel over HTTP.
  const arrange = ({ router }: World) => {
    router.scheme = "http";
  };
  await start({ credentials: admin, arrange });
  expect(receivers()).toEqual(["http://192.168.1.1"]);
  expect(app.sandbox.authentication.loggedIn).toBe("local");
});

test.each([
  ["password", admin],
  ["token", owner],
])("a router that the phone has joined in the background gets no %s", async (_, credentials) => {
  await start({ credentials });
  // Without the listener the app is not told of the new network, and has to notice by itself that
  // another router now answers at the old address.
  app.sandbox.connectivity.stopListenToWiFiChanges();
  orders.phonePauses(app.world);
  await app.wait(1);
  toNeighbour(app.world);
  orders.phoneResumes(app.world);
  app.sent.length = 0;
  const { vrex } = await import("../../corvex-lib/corvex-vrex");
  await app.finish(vrex.send("/router/GetWANStatus", {}, { noCaching: true }).catch(() => {}));
  // Shows that a request did reach that address, so the next line cannot pass merely because
  // nothing was sent.
  expect(app.sent.map(({ url }) => new URL(url).origin)).toContain(home);
  expect(receivers()).not.toContain(home);
});

test.each([
  ["password", admin, [home]],
  ["token", owner, [home, cloud]],
])(
  "a device that repeats the router's serial number gets no %s at the next start",
  async (_, credentials, expected) => {
    const arrange = ({ router, routers }: World) => {
      const stranger = routers.at(-1)!;
      stranger.node.serialNumber = router.node.serialNumber;
      stranger.timing.answer = 500;
    };
    await start({ credentials, scene: "secondRouter", arrange });
    await app.finish(app.sandbox.discoveredRouters.clearAndSearch());
    app.sent.length = 0;
    await app.restart();
    await app.wait(10);
    // The user's own router still gets its secrets; the stranger would appear as an additional
    // origin.
    expect(receivers()).toEqual(expected);
  },
);

test("the search for the router is the only check that a start needs", async () => {
  await start({ credentials: admin });
  const checks = app.sent.filter(
    ({ headers }) => headers["X-VREX-Action"]?.endsWith("/GetDeviceInfo") && !headers["X-VREX-Authorization"],
  );
  // A search waits less long than the client's own check.
  expect(checks.map(({ timeout }) => timeout)).toEqual([4000]);
});

test("a refused admin password is dropped", async () => {
  await start({ credentials: { ...admin, adminPassword: "Outdated-2025!" } });
  expect(app.restarts).toBe(1);
  expect(app.stored()).not.toContain("Outdated-2025!");
});

test("an admin password does not pass to another serial number", async () => {
  app = await startApp({ credentials: admin });
  await app.sandbox.connectivity.setCredentials({ serialNumber: "47A1C0009001" });
  expect(app.credentials.adminPassword).toBeUndefined();
});

test("a log-out during a change of network revokes the tokens", async () => {
  await start({ credentials: owner });
  // Read before the log-out, since the cloud is asked about this token afterwards. `revokeTokens`
  // ignores failures, so only the cloud's sessions can show that the request arrived.
  const { token } = app.credentials;
  orders.phoneJoinsWifi(app.world, { name: "Quayside Café" });
  await app.wait(0.5);
  app.sandbox.authentication.logout();
  await app.wait(1);
  expect(app.world.cloud.sessions.accountOf(token)).toBeUndefined();
});
