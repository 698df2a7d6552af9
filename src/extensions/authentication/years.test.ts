/*
 * Runs the app against a simulated home in which something changed between two runs: the router
 * was reset, replaced or taken off the account. A test starts the app, mostly lets it settle,
 * changes `app.world` through `orders`, and then usually restarts the app to see how it copes with
 * what it remembers. The change has to come before the restart, and the checks read both the
 * screen and `app.credentials`.
 */
import { expect, test } from "vitest";
import { orders } from "../../../simulator/orders";
import type { World } from "../../../simulator/world";
import { startApp } from "../../../testing/startApp";

/** What has happened to the home since the phone was used last */
test.each([
  ["cloud", "Android"],
  ["cloud", "iPhone"],
  ["local", "Android"],
] as const)("after a reset of the router its setup opens (%s, %s)", async (signedIn, platform) => {
  const app = await startApp({ signedIn, platform });
  await app.wait(5);
  orders.routerIsReset(app.world);
  orders.phoneJoinsSetupWifi(app.world);
  await app.restart();
  await app.until(() => app.path.startsWith("vantrel_nodes_setup"), 30);
  // The stored sign-in no longer fits a reset router, yet the user must not be told of an
  // incorrect password.
  await app.seesNo("incorrect");
});

test.each(["Android", "iPhone"] as const)("the sign-in screen goes on to it too (%s)", async (platform) => {
  const app = await startApp({
    platform,
    // The router is reset from within `startApp`, so this app has no earlier run with the
    // configured router, unlike in the test above.
    arrange(world) {
      orders.routerIsReset(world);
      orders.phoneJoinsSetupWifi(world);
      // With a slow router the sign-in screen can be open before the router has answered, so the
      // move to the setup has to work from there too.
      orders.connectionIs(world, { to: "router", isSlow: true });
    },
  });
  await app.open("vantrel_login/cloudLogin");
  await app.until(() => app.path.startsWith("vantrel_nodes_setup"), 30);
});

test("a router that got new services overnight still lets its owner in", async () => {
  const app = await startApp({ signedIn: "local", scene: "withoutCore7" });
  await app.wait(5);
  // The first run knew the router without this service. What the app remembers of the router is
  // therefore out of date at the restart.
  orders.service(app.world, { service: "/core/Core7", on: true });
  await app.restart();
  await app.wait(10);
  await app.sees("Harbour Home is Online");
  expect(app.sandbox.authentication.loggedIn).toBe("local");
});

test("a new router with the old Wi-Fi's name takes its own password, after a log-out", async () => {
  const app = await startApp({ signedIn: "local" });
  await app.wait(5);
  // The offer is absent while the router is reachable, so its appearance after the replacement
  // means something.
  await app.seesNo("Or login with router password");
  orders.routerIsReplaced(app.world, { isListed: false });
  await app.restart();
  await app.until("You aren't connected to Harbour Home", 60);
  await app.tap("Or login with router password");
  await app.tap(/^Log out/i);
  // The password is read after the replacement, so it is the one of the new router.
  await app.type("Router Password", app.world.router.account.password);
  await app.tap(/^Log in$/i);
  await app.until("Harbour Home is Online", 30);
  expect(app.credentials.serialNumber).toBe(app.world.router.node.serialNumber);
});

/**
 * The network id that the credentials must hold once the account has found its changed home.
 */
const since = "harbour-home-1-since";

test.each<[string, (world: World) => void, where: { away?: boolean }]>([
  ["set up anew with another phone", orders.routerIsSetUpAnew, { away: true }],
  ["set up anew with another phone", orders.routerIsSetUpAnew, {}],
  ["replaced", orders.routerIsReplaced, { away: true }],
  ["replaced", orders.routerIsReplaced, {}],
])("an account whose router was %s finds its network again", async (_, change, where) => {
  const app = await startApp({ signedIn: "cloud", ...where });
  await app.wait(65);
  change(app.world);
  await app.restart();
  // The home keeps its name, so the text on the screen could not tell the new network from the old
  // one. The id can.
  await app.until(() => app.credentials.networkId === since, 60);
  await app.wait(10);
  await app.sees("Harbour Home is Online");
  expect(app.credentials.serialNumber).toBe(app.world.router.node.serialNumber);
});

test.each<[string, (world: World) => void, where: { away?: boolean }]>([
  ["removed elsewhere", orders.routerLeavesAccount, { away: true }],
  [
    "taken over by the partner's account",
    (world) => orders.routerIsSetUpAnew(world, { byPartner: true }),
    {},
  ],
])("an account whose home was %s comes to its list of networks", async (_, change, where) => {
  const app = await startApp({ signedIn: "cloud", ...where });
  await app.wait(65);
  // Two other networks leave the user a choice, which is why the list opens. With one, as in the
  // next test, the app goes to that home directly.
  orders.accountGetsNetwork(app.world, { name: "Cabin" });
  orders.accountGetsNetwork(app.world, { name: "Boathouse" });
  change(app.world);
  await app.restart();
  await app.until(() => app.path === "vantrel_login/networkSelect", 60);
  await app.sees("Boathouse");
  expect(app.credentials.loginType).toBe("cloud");
});

test("an account that has only one other home left hears of that one", async () => {
  const app = await startApp({ signedIn: "cloud", away: true });
  await app.wait(65);
  orders.accountGetsNetwork(app.world, { name: "Cabin" });
  orders.routerLeavesAccount(app.world);
  await app.restart();
  await app.until("Cabin has no internet connection", 60);
});

test("a list that is empty by mistake throws nobody out of the home", async () => {
  const app = await startApp({ signedIn: "cloud" });
  const list = "GET /device-service/rest/accounts/self/networks";
  const output = { networkAccountAssociations: [] };
  // The answer is a success with an empty list, not an error, and it stays so however often the
  // app asks.
  orders.answer(app.world, { action: list, result: "OK", output, times: "always" });
  await app.restart();
  await app.wait(60);
  // Without this check the test would also pass if the app had not asked for the list at all.
  expect(app.world.log.count(list)).toBeGreaterThan(0);
  await app.sees("Harbour Home is Online");
  // The one restart is the test's own; throwing the user out would add another.
  expect(app.restarts).toBe(1);
});

test("a form is finished before the app goes over to the home's new network", async () => {
  const app = await startApp({ signedIn: "cloud" });
  orders.routerIsSetUpAnew(app.world);
  await app.restart();
  await app.open("vantrel_guest_access");
  await app.type("Wi-Fi Name", "Sea breeze");
  // The tests above allow 60 for the move to the new network. Here that time passes with the form
  // open, and the typed name must survive it.
  await app.wait(60);
  expect(await app.valueIn("Wi-Fi Name")).toBe("Sea breeze");
  await app.tap("Cancel");
  await app.until(() => app.credentials.networkId === since, 5);
});

test("an iPhone whose home was removed elsewhere shows the list at the next save, and calls no password wrong", async () => {
  const app = await startApp({ signedIn: "cloud", platform: "iPhone" });
  await app.wait(65);
  orders.accountGetsNetwork(app.world, { name: "Cabin" });
  orders.routerLeavesAccount(app.world);
  await app.open("vantrel_router_admin");
  await app.toggle("Automatic Firmware Update");
  await app.until(() => app.path === "vantrel_login/networkSelect", 60);
  // Nothing restarts the app here: the save alone brings up the list, and the account stays signed
  // in.
  expect([app.credentials.loginType, app.restarts]).toEqual(["cloud", 0]);
});
