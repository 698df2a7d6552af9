import * as v from "valibot";
import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import { type App, startApp } from "../../../../testing/startApp";
import { startOptedIn } from "../../../extensions/notifications/testing";

const wizard = "vantrel_nodes_parent_troubleshooting";
const fromPush = ({ world }: App) => ({
  networkDevice: { friendlyName: "Harbour Home", networkId: world.router.networkId, model: "QX300" },
});
const fromTree = {
  networkDevice: { friendlyName: "Living Room", modelNumber: "QX300" },
  backButton: true,
  path: "vantrel_router_admin",
};

test.each([
  { from: "a push", data: fromPush },
  { from: "the node tree", data: () => fromTree },
])("from away, opened by $from, the wizard sees the router come back", async ({ data }) => {
  const app = await startApp({ signedIn: "cloud", away: true });
  await app.open(wizard, { additionalData: data(app) });
  orders.routerRestarts(app.world, { seconds: 40 });
  await app.tap("Yes");
  await app.tap("I've Done This");
  await app.wait(30);
  await app.sees("Waiting for modem");
  await app.until("Connected!", 60);
  await app.until(() => app.path === "vantrel_login/networkSelect", 3);
});

test("the push about the parent is kept and opens nothing; the wizard takes its payload", async () => {
  const app = await startOptedIn({ away: true });
  orders.routerFallsSilent(app.world);
  await app.until(() => app.stored().includes("notificationsPayload"), 400);
  expect(app.path).not.toBe(wizard);
  const held = app.sandbox.storage.get("notifications.notificationsPayload", v.array(v.unknown()));
  await app.open(wizard, { additionalData: (await app.finish(held))[0] });
  await app.tap("No");
  await app.tap("I've Done This");
  await app.wait(20);
  orders.routerComesBack(app.world);
  await app.until("Connected!", 60);
  await app.until("Connected Routers", 10);
});

test("signed in at home, no offline screen covers the wizard while the router restarts", async () => {
  const app = await startApp({ signedIn: "local", screen: [wizard, { additionalData: fromTree }] });
  await app.tap("No");
  orders.routerRestarts(app.world, { seconds: 60 });
  await app.wait(30);
  expect([app.path, app.sandbox.connectivity.inErrorState]).toEqual([wizard, false]);
  await app.tap("I've Done This");
  await app.until("Connected!", 90);
  await app.until(() => app.path === "vantrel_router_admin", 3);
});

test("nor does one take the wizard's place while the user reads how to call support", async () => {
  const app = await startApp({ signedIn: "local" });
  orders.routerFallsSilent(app.world);
  await app.open(`${wizard}/contactISP`, { additionalData: fromTree });
  await app.tap("Help");
  await app.tap("Call Vantrel Support");
  await app.wait(120);
  orders.phoneClosesBrowser(app.world);
  await app.sees("Contact your ISP");
});

test("a router that stays away leads to the provider, and back to the first step", async () => {
  const app = await startApp({ signedIn: "cloud", away: true });
  await app.open(wizard, { additionalData: fromPush(app) });
  orders.scene(app.world, { name: "routerDies" });
  await app.tap("No");
  await app.back();
  await app.tap("No");
  await app.tap("I've Done This");
  await app.until("Contact your ISP", 93);
  await app.tap("Okay, try it now");
  await app.wait(93);
  await app.seesNo("Trying to reconnect...");
  await app.back();
  await app.sees("Harbour Home is offline");
});

test.each([
  { signedIn: "local", away: false, next: "vantrel_router_admin" },
  { signedIn: "cloud", away: true, next: "vantrel_login/networkSelect" },
] as const)(
  "signed in through $signedIn, a router that takes longer than the check is still noticed",
  async ({ next, ...options }) => {
    const app = await startApp(options);
    await app.open(wizard, { additionalData: fromTree });
    orders.routerRestarts(app.world, { seconds: 220 });
    await app.tap("No");
    await app.tap("I've Done This");
    await app.until("Contact your ISP", 93);
    await app.tap("Okay, try it now");
    await app.wait(93);
    await app.sees("Contact your ISP");
    await app.until("Connected!", 60);
    await app.until(() => app.path === next, 3);
  },
);

test("somebody who has chosen no network yet is signed in to the one that is back", async () => {
  const app = await startApp({
    signedIn: "cloud",
    away: true,
    scene: "twoHomes",
  });
  app.sandbox.connectivity.deleteCredential("networkId");
  app.sandbox.connectivity.deleteCredential("serialNumber");
  await app.wait(1);
  await app.restart();
  await app.until("Connected Routers");
  await app.open(wizard, { additionalData: fromPush(app) });
  await app.tap("No");
  await app.tap("I've Done This");
  await app.until("Harbour Home is back in business.", 30);
  const { networkId, node } = app.world.router;
  expect(app.sandbox.connectivity.getCredentials()).toMatchObject({
    networkId,
    serialNumber: node.serialNumber,
  });
});

test("the menu leads to the other networks, and their tips lead back to the wizard", async () => {
  const app = await startApp({ signedIn: "cloud", away: true, scene: "twoHomes" });
  const payload = fromPush(app);
  app.sandbox.storage.set("notifications.notificationsPayload", [payload]);
  await app.open(wizard, { additionalData: payload });
  await app.tap("Menu");
  await app.sees("Log Out");
  await app.tap("Harbour Home");
  await app.until("Offline Routers");
  await app.tap("Troubleshoot connection issues");
  await app.back();
  await app.sees("Harbour Home is offline");
});

test("left for the list of networks, the wizard lets the user choose another home", async () => {
  const app = await startApp({ signedIn: "cloud", away: true, scene: "twoHomes" });
  await app.open(wizard, { additionalData: fromPush(app) });
  orders.scene(app.world, { name: "routerDies" });
  await app.wait(20);
  await app.back();
  await app.until("Offline Routers");
  await app.wait(20);
  expect(app.path).toBe("vantrel_login/networkSelectPage");
});

test("at home, the way to the list of networks shows that it takes time", async () => {
  const app = await startApp({ signedIn: "cloud", scene: "twoHomes" });
  orders.routerFallsSilent(app.world);
  await app.open(wizard, { additionalData: fromPush(app) });
  await app.back();
  await app.sees("Finding your networks...");
  await app.until(() => app.path === "vantrel_login/networkSelectPage", 20);
});
