import { afterEach, expect, test } from "vitest";
import { admin, owner } from "../../../simulator/connected";
import { orders } from "../../../simulator/orders";
import { ended } from "../../../simulator/signedIn";
import { type StartedApp, startApp } from "../../../simulator/startedApp";
import type { World } from "../../../simulator/world";
import type { UserCredentials } from "../connectivity/credentials";

let app: StartedApp;
afterEach(() => app.end());

const home = "https://192.168.1.1";
const cloud = "https://cloud.vantrel.example";
const basic = btoa("admin:Harbour-2026!");

/** Where passwords and tokens went */
function receivers(): string[] {
  const { world, sent } = app;
  const isSecret = (text: string) =>
    text.includes("Harbour-2026!") || text.includes(basic) || /\b(access|refresh)-\d/.test(text);
  const open = sent.filter(({ headers, body = "" }) => isSecret(JSON.stringify(headers) + body));
  expect(world.log.entries.length).toBeGreaterThan(0);
  return [...new Set(open.map(({ url }) => new URL(url).origin))].sort();
}

async function signInAgain(): Promise<void> {
  void app.discoveredRouters.search();
  await ended(app.authentication.authorize());
  await app.rest();
}

const toNeighbour = (world: World) => {
  orders.scene(world, { name: "neighbour" });
  orders.phoneJoinsWifi(world, { name: "Lighthouse" });
};

test.each<[string, UserCredentials, (world: World) => void, string[]]>([
  ["at home, with the password", admin, () => {}, [home]],
  ["at home, with the account", owner, () => {}, [home, cloud]],
  ["elsewhere, with the account", owner, orders.phoneLeavesWifi, [cloud]],
  ["at a neighbour's with the same router, with the password", admin, toNeighbour, []],
  ["at a neighbour's with the same router, with the account", owner, toNeighbour, [cloud]],
])("secrets go only to their own router and to the cloud: %s", async (_, credentials, arrange, expected) => {
  app = await startApp({ credentials, arrange });
  await signInAgain();
  expect(receivers()).toEqual(expected);
});

test.each([
  ["password", admin, [], false],
  ["account", owner, [cloud], "cloud"],
] as const)(
  "a router that was seen on HTTPS gets no %s over HTTP",
  async (_, credentials, expected, loggedIn) => {
    app = await startApp({ credentials });
    await signInAgain();
    const { world } = app;
    app.close();
    world.router.scheme = "http";
    app = await startApp({ world });
    await signInAgain();
    expect(receivers()).toEqual(expected);
    expect(app.authentication.loggedIn).toBe(loggedIn);
  },
);

test("an old router that only knows HTTP can still be opened", async () => {
  const arrange = ({ router }: World) => {
    router.scheme = "http";
  };
  app = await startApp({ credentials: admin, arrange });
  await signInAgain();
  expect(receivers()).toEqual(["http://192.168.1.1"]);
  expect(app.authentication.loggedIn).toBe("local");
});

test.each([
  ["password", admin],
  ["token", owner],
])("a router that the phone has joined in the background gets no %s", async (_, credentials) => {
  app = await startApp({ credentials });
  await signInAgain();
  app.connectivity.stopListenToWiFiChanges();
  orders.phonePauses(app.world);
  await app.rest(1);
  toNeighbour(app.world);
  orders.phoneResumes(app.world);
  app.sent.length = 0;
  await expect(ended(app.vrex.send("/router/GetWANStatus", {}, { noCaching: true }))).rejects.toThrow();
  expect(receivers()).toEqual([]);
});

test("the search for the router is the only check that a start needs", async () => {
  app = await startApp({ credentials: admin });
  await signInAgain();
  const checks = app.sent.filter(
    ({ headers }) => headers["X-VREX-Action"]?.endsWith("/GetDeviceInfo") && !headers["X-VREX-Authorization"],
  );
  // A search waits less long than the client's own check.
  expect(checks.map(({ timeout }) => timeout)).toEqual([2000]);
});

test("a refused admin password is dropped", async () => {
  app = await startApp({ credentials: { ...admin, adminPassword: "Outdated-2025!" } });
  await signInAgain();
  expect(app.reload).toHaveBeenCalled();
  expect(app.stored()).not.toContain("Outdated-2025!");
});

test("an admin password does not pass to another serial number", async () => {
  app = await startApp({ credentials: admin });
  await app.connectivity.setCredentials({ serialNumber: "47A1C0009001" });
  expect(app.credentials.adminPassword).toBeUndefined();
});

test("a log-out during a change of network revokes the tokens", async () => {
  app = await startApp({ credentials: owner });
  await signInAgain();
  const { token } = app.credentials;
  orders.phoneJoinsWifi(app.world, { name: "Quayside Café" });
  await app.rest(0.5);
  app.authentication.logout();
  await app.rest(1);
  expect(app.world.cloud.sessions.accountOf(token)).toBeUndefined();
});
