/*
 * Starts the app in a simulated world and checks what becomes of the sign-in when a setup begins
 * and then ends early. The tests enter a setup, leave it by going back, restarting or quitting,
 * and then look at the app's credentials or at the phone's secrets.
 */
import { expect, test } from "vitest";
import { orders } from "../../../simulator/orders";
import { startSetup } from "../../../testing/setupUser";
import { type App, startApp } from "../../../testing/startApp";

/** The iPhone's host begins the setup of a new home. */
async function beginSetup(app: App) {
  orders.hostSends(app.world, { event: "Setup" });
  await app.until(() => app.path.startsWith("vantrel_nodes_setup/"));
  await app.wait(3);
}

test.each<[string, (app: App) => Promise<void>]>([
  ["left", (app) => app.back()],
  ["closed with the app", (app) => app.restart()],
])("a setup that is %s gives back the sign-in from before it", async (_, leave) => {
  const app = await startApp({ signedIn: "local" });
  // Copied before the setup starts, since the credentials lose their password once it runs.
  const before = { ...app.credentials };
  const { setupMachine } = await import("../../shared/machines/setupMachine");
  setupMachine.send("START");
  await app.until(() => app.path.startsWith("vantrel_nodes_setup/"));
  expect(app.credentials.adminPassword).toBeUndefined();
  await leave(app);
  await app.until("Harbour Home is Online");
  // The timestamp stays out of the comparison, so a sign-in that was written again at another time
  // still matches.
  const { timestamp: _written, ...signIn } = before;
  expect(app.credentials).toMatchObject(signIn);
});

test("the home that an iPhone's host opens outlasts a setup that was closed before and one that is left", async () => {
  const app = await startApp({ signedIn: "cloud", platform: "iPhone", scene: "twoHomes" });
  const { phone, cloud } = app.world;
  await beginSetup(app);
  const { networkId, serialNumber } = cloud.networks[1] ?? {};
  // The host now names the second home, so the restart has to land there and not in the home of
  // the first sign-in.
  Object.assign(phone.host.credentials ?? {}, { networkId, serialNumber });
  await app.restart();
  await app.until(() => app.credentials.networkId === networkId);
  await beginSetup(app);
  await app.back();
  // Gives a late restore time to happen; without the wait, an older sign-in that comes back
  // afterwards would go unnoticed.
  await app.wait(5);
  expect(app.credentials).toMatchObject({ networkId, serialNumber });
});

test("an iPhone keeps no sign-in for a setup that is not resumed", async () => {
  const user = await startSetup({ platform: "iPhone", atOnce: true, answers: { vantrel_login: undefined } });
  const { app, world } = user;
  await app.wait(5);
  await beginSetup(app);
  await user.goTo("nodeLocation");
  // The host opens on a screen of its own.
  world.phone.host.hasScreens = true;
  await user.reopen();
  world.phone.host.hasScreens = false;
  await beginSetup(app);
  // Shows that there is something to remove, or the last expectation would prove nothing.
  expect(world.phone.secrets.has("originalCredentials")).toBe(true);
  await app.tap("I don't want to continue setup");
  await app.tap("Quit setup");
  await app.wait(5);
  expect(world.phone.secrets.has("originalCredentials")).toBe(false);
});
