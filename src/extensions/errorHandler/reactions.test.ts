/*
 * Runs the app against the simulator, has a guest network request refused because the device is
 * not in master mode, and checks that the home screen ends up with the same tiles as before.
 */
import { expect, test } from "vitest";
import { orders } from "../../../simulator/orders";
import { startApp } from "../../../testing/startApp";

test("the dashboard shows everything again once the parent node has got its role back", async () => {
  const app = await startApp({ signedIn: "local" });
  await app.wait(5);
  const tiles = () => app.texts(".homescreen .tile");
  const before = tiles();
  orders.answer(app.world, {
    action: "/guestnetwork/GetGuestNetworkSettings",
    result: "ErrorDeviceNotInMasterMode",
  });
  const { guestNetworksCollection } = await import("../models/guestNetwork");
  // The refusal may reject this promise; uncaught, it would fail the run.
  guestNetworksCollection.init().catch(() => {});
  app.world.router.settings.deviceMode = "Slave";
  await app.until("We can take care of this.");
  await app.wait(150);
  expect(tiles()).toEqual(before);
});
