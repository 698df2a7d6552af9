import { expect, test, vi } from "vitest";
import { orders } from "../../../../simulator/orders";
import { startApp } from "../../../../testing/startApp";

test("tiles read only while the dashboard is shown", async () => {
  const app = await startApp({ signedIn: "local" });
  await app.wait(10);
  app.world.staging.add("/devicelist/GetDevices", { delay: 6000, times: 2 });
  await app.restart();
  await app.until("Harbour Home");
  await app.open("vantrel_homescreen/helpInfo");
  const { guestNetworksCollection } = await import("../../../extensions/models/guestNetwork");
  const tileRead = vi.spyOn(guestNetworksCollection, "init");
  const startUpRead = new Promise<void>((end) => app.sandbox.globalEvent.once("afterTransactionFinish", end));
  await app.finish(startUpRead);
  expect(tileRead).not.toHaveBeenCalled();

  await app.open("vantrel_homescreen");
  await app.wait(1);
  expect(tileRead).toHaveBeenCalled();
});

test("an account whose address nobody has confirmed is reminded on the dashboard", async () => {
  const app = await startApp({
    signedIn: "cloud",
    arrange: (world) => orders.accountBecomes(world, { status: "ACTIVE_VERIFICATION_PENDING" }),
  });
  await app.until("Your account has not been verified.", 10);
});

test("what loads ahead waits for a slow router, but not for ever, and the menu not at all", async () => {
  const app = await startApp({ signedIn: "local" });
  await app.wait(10);
  app.world.staging.add("/core/CheckAdminPassword", { delay: 8000, times: 2 });
  await app.restart();
  await app.wait(1);
  expect(app.sandbox.connectivity.iceMachine).toBeUndefined();
  await app.until(() => app.sandbox.connectivity.iceMachine, 2);

  await app.restart();
  await app.tap("Menu");
  await app.until("Network Administration", 0.8);
});
