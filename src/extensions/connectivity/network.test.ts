/*
 * Runs the whole app against a simulated phone and checks its network calls, the overlay for a
 * missing router, and the remembered account networks. Each test starts its own app and changes
 * the simulated world before asking again.
 */
import { expect, test } from "vitest";
import { orders } from "../../../simulator/orders";
import { startApp } from "../../../testing/startApp";

test("traffic is forced onto the Wi-Fi where the phone can, and a phone that cannot fails nobody", async () => {
  const app = await startApp();
  const { networkMethods } = await import("./network");
  await app.finish(networkMethods.forceWifi(true));
  expect(app.world.log.entries.filter(({ what }) => what.includes("forceWifiNetwork"))).toHaveLength(1);
  // From here on the plugin call fails. forceWifi catches that and only warns, so the promise must
  // still resolve.
  app.world.phone.faults.set("NetworkManagerPlugin", "silent");
  await expect(app.finish(networkMethods.forceWifi(false))).resolves.toBeUndefined();
});

test("the Wi-Fi is on away from any network, and off once it is switched off", async () => {
  const app = await startApp({ away: true });
  expect(await app.finish(app.sandbox.connectivity.isWifiOn())).toBe(true);
  // Being away did not count as off; only this switch may change the answer.
  orders.phoneSwitchesWifi(app.world, { on: false });
  expect(await app.finish(app.sandbox.connectivity.isWifiOn())).toBe(false);
});

test.each([
  ["Log in", "vantrel_login/login2"],
  ["Sign up", "vantrel_login/signup"],
])("the overlay for a missing local router leads on by its link %s", async (link, path) => {
  const app = await startApp({ signedIn: "local" });
  app.sandbox.connectivity.manageAlertView("localNoRouter");
  await app.sees("Your device is not connected to");
  await app.tap(link);
  await app.tap("Log out");
  // Both must hold together: the link's path has to survive the single restart that logging out
  // causes.
  await app.until(() => app.restarts === 1 && app.path === path, 20);
});

test("the last good state holds the account's networks once they are read", async () => {
  const app = await startApp({ signedIn: "cloud", scene: "twoHomes" });
  const { associatedNetworks } = await import("../models/account/networks");
  await app.finish(associatedNetworks.fetch());
  expect(app.sandbox.connectivity.lastGood.networks).toHaveLength(2);
});
