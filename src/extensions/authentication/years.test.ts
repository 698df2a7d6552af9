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
