import { expect, test, vi } from "vitest";
import { orders } from "../../../../../simulator/orders";
import { type App, startApp } from "../../../../../testing/startApp";

const screen = "vantrel_troubleshooting/startCheckYourSetup";

/** Up to the second try. The router is unplugged as told, so the phone loses its Wi-Fi. */
async function restartBoth(app: App) {
  await app.tap("Everything Is Connected");
  await app.until("Unplug your modem and parent node", 31);
  orders.routerRestarts(app.world, { seconds: 190 });
  await app.tap("I've Done This");
  await app.sees("2:30");
  await app.until(/(?<!\d):59/, 92);
  await app.until("Next, plug in your parent node", 61);
  await app.tap("I've Done This");
}

test.each(["Android", "iPhone"] as const)(
  "%s: the wizard ends well when the restart of the modem helps",
  async (platform) => {
    const app = await startApp({ signedIn: "local", platform, screen });
    orders.internetDown(app.world);
    await restartBoth(app);
    orders.internetUp(app.world);
    await app.until("Connected!", 90);
    await app.until(() => app.path === "vantrel_homescreen", 4);
    await app.wait(30);
    expect(app.path).toBe("vantrel_homescreen");
  },
);

test("it ends at the provider when it does not; the connection is checked once it is left", async () => {
  const app = await startApp({ signedIn: "local", screen });
  orders.internetDown(app.world);
  await restartBoth(app);
  await app.until("Contact your ISP", 91);
  await app.tap("Close troubleshooter");
  await app.until(() => app.path === "vantrel_connectivity/offline", 25);
});

test("a line that takes longer than the wizard waits is still noticed", async () => {
  const app = await startApp({ signedIn: "local", screen });
  orders.internetDown(app.world);
  await restartBoth(app);
  await app.until("Contact your ISP", 91);
  await app.wait(60);
  orders.internetUp(app.world);
  await app.until("Connected!", 20);
  await app.until(() => app.path === "vantrel_homescreen", 4);
});

test("a single router is asked in the words that it knows", async () => {
  const app = await startApp({ signedIn: "local", scene: "plainRouter", screen });
  await app.tap("Everything Is Connected");
  await app.until("Connected!", 3);
});

test.each(["tryToReconnect", "restartModem", "connected"])(
  "leaving %s leaves no timer behind",
  async (view) => {
    const app = await startApp({ signedIn: "local", screen: "vantrel_guest_access" });
    orders.answer(app.world, { action: "/nodes/setup/GetWANDetectionStatus", delay: 10_000 });
    await app.open(`vantrel_troubleshooting/${view}`);
    await app.back();
    await app.wait(160);
    expect(app.path).toBe("vantrel_guest_access");
  },
);

test("a return with an old token that cannot be renewed leads through the wizard", async () => {
  const app = await startApp({ signedIn: "cloud" });
  const { world } = app;
  await app.wait(5);
  world.phone.pause();
  await app.wait(1);
  vi.setSystemTime(Date.now() + 7_300_000);
  orders.answer(world, { action: "POST /authorization-service/oauth/v2/token", cut: "request", times: 8 });
  world.phone.resume();
  await app.until("is not connected to the internet");
  orders.internetDown(world);
  await app.tap("troubleshoot your connection.");
  await restartBoth(app);
  orders.internetUp(world);
  await app.until("Connected!", 90);
  await app.wait(60);
  expect([app.path, app.sandbox.connectivity.inErrorState]).toEqual(["vantrel_homescreen", false]);
});

test("the overlay has a menu, opens the wizard, and does not come back over it", async () => {
  const app = await startApp({ signedIn: "cloud" });
  const { connectivity } = app.sandbox;
  connectivity.failWanConnection();
  await app.tap("Menu");
  await app.sees("Log Out");
  await app.back();
  await app.tap("troubleshoot your connection.");
  connectivity.failWanConnection();
  await app.wait(1);
  expect([app.path, connectivity.inErrorState]).toEqual([screen, false]);

  await app.back();
  await app.wait(20);
  connectivity.failWanConnection();
  await app.tap("Menu");
  await app.tap("Log Out");
  await app.until(() => app.restarts === 1 && app.path.startsWith("vantrel_login"));
});
