/*
 * Starts the app on a simulated world, changes that world behind the app's back and pulls the
 * screen down with made-up touch events. The new state must then show up, and the gesture must be
 * absent during editing and end when no answer comes.
 */
import { expect, test } from "vitest";
import { orders } from "../../../simulator/orders";
import { startApp } from "../../../testing/startApp";

/**
 * The indicator stands right before the content only while the gesture is enabled, so null means
 * it is off. `pullDown` then does nothing, silently.
 */
const content = () => document.querySelector(".page:not([hidden]) .pullArea + .content");

function pullDown(): void {
  const list = content();
  // Key order is event order. The finger moves 180 - 100 = 80 pixels, which is capped at the pull
  // height of 50, just what a refresh requires.
  for (const [type, clientY] of Object.entries({ touchstart: 100, touchmove: 180, touchend: 180 })) {
    list?.dispatchEvent(Object.assign(new Event(type), { touches: [{ clientY }] }));
  }
}

test("pulling the device list down shows who has just joined, also after a visit to a device", async () => {
  const app = await startApp({ signedIn: "local", scene: "plainRouter", screen: "vantrel_devicelist" });
  await app.tap("Offline Devices");
  await app.back();
  await app.wait(3);
  orders.deviceJoins(app.world, { name: "New watch" });
  pullDown();
  await app.until("New watch", 5);
});

test("pulling the administration down shows what another phone has changed", async () => {
  const app = await startApp({ signedIn: "local", screen: "vantrel_router_admin" });
  await app.wait(3);
  expect(await app.isOn("Automatic Firmware Update")).toBe(true);
  app.world.router.settings.firmwareUpdate.updatePolicy = "Manual";
  pullDown();
  await app.wait(3);
  expect(await app.isOn("Automatic Firmware Update")).toBe(false);
});

test("the list of routers can be pulled down, but not while it is edited", async () => {
  const app = await startApp({ signedIn: "cloud", screen: "vantrel_login/networkSelect" });
  await app.wait(5);
  orders.accountGetsNetwork(app.world, { name: "Summer house" });
  pullDown();
  await app.until("Summer house", 20);
  await app.tap("Edit");
  expect(content()).toBeNull();
  await app.tap("Cancel");
  expect(content()).not.toBeNull();
});

test.each(["vantrel_devicelist", "vantrel_router_admin", "vantrel_login/networkSelect"] as const)(
  "a pull on %s ends although nobody answers",
  async (screen) => {
    const app = await startApp({ signedIn: "cloud", screen });
    await app.wait(5);
    // Never settles, so nothing fails by itself either.
    app.world.transport = () => new Promise(() => {});
    pullDown();
    // Can be checked without waiting, as the class is set before the release first awaits.
    expect(document.querySelector(".refreshing")).not.toBeNull();
    await app.until(() => !document.querySelector(".refreshing"), 120);
  },
);
