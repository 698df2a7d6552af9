import { expect, test } from "vitest";
import { orders } from "../../../simulator/orders";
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
  await app.seesNo("incorrect");
});

test("a router that got new services overnight still lets its owner in", async () => {
  const app = await startApp({ signedIn: "local", scene: "withoutCore7" });
  await app.wait(5);
  orders.service(app.world, { service: "/core/Core7", on: true });
  await app.restart();
  await app.wait(10);
  await app.sees("Harbour Home is Online");
  expect(app.sandbox.authentication.loggedIn).toBe("local");
});

test("a new router with the old Wi-Fi's name takes its own password, after a log-out", async () => {
  const app = await startApp({ signedIn: "local" });
  await app.wait(5);
  await app.seesNo("Or login with router password");
  orders.routerIsReplaced(app.world, { isListed: false });
  await app.restart();
  await app.until("You aren't connected to Harbour Home", 60);
  await app.tap("Or login with router password");
  await app.tap(/^Log out/i);
  await app.type("Router Password", app.world.router.account.password);
  await app.tap(/^Log in$/i);
  await app.until("Harbour Home is Online", 30);
  expect(app.credentials.serialNumber).toBe(app.world.router.node.serialNumber);
});
