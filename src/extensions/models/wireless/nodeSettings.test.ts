/*
 * Runs the node settings against a simulated router: what the model holds before, during and after
 * a setup, which security each band gets, and how the setup calls take refusals. Orders given to
 * the simulator decide which actions are refused and how often.
 */
import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import { startApp } from "../../../../testing/startApp";

const save = "/nodes/setup/SetSimpleWiFiSettings";

async function start() {
  const app = await startApp({ signedIn: "local" });
  // Imported only after the app has started, because the module makes its model at once, and that
  // model reads the radio collection.
  return { app, nodeSettings: (await import("./nodeSettings")).nodeSettings };
}

test("it holds the router's Wi-Fi, but during a setup only what is typed", async () => {
  const { app, nodeSettings } = await start();
  const { radioCollection } = await import("./radioCollection");
  expect(nodeSettings.attributes).toMatchObject({ ssid: "Harbour Home", passphrase: "sail-away-2026" });
  // The event empties both fields and ends the listening, so the fetch that follows must not fill
  // them again.
  app.sandbox.globalEvent.emit("setupStarted");
  await app.finish(radioCollection.fetch());
  expect(nodeSettings.attributes).toMatchObject({ ssid: "", passphrase: "" });
  app.sandbox.globalEvent.emit("setupFinished");
  await app.finish(radioCollection.fetch());
  expect(nodeSettings.get("ssid")).toBe("Harbour Home");
});

test("a 6 GHz radio gets an entry of its own, with WPA3", async () => {
  const { app, nodeSettings } = await start();
  const radio = app.world.router.settings.radios.radios.at(-1) ?? {};
  Object.assign(radio, { band: "6GHz", supportedSecurityTypes: ["WPA3-Personal"] });
  // The radio was changed behind the app's back, so an answer kept from the start would still lack
  // the 6 GHz band.
  app.sandbox.connectivity.clearCache();
  const { simpleWiFiSettings } = await app.finish(nodeSettings.createSimpleWifiSettings());
  expect(simpleWiFiSettings.map(({ band, security }) => `${band} ${security}`)).toEqual([
    "2.4GHz WPA2-Personal",
    "5GHz WPA2-Personal",
    "6GHz WPA3-Personal",
  ]);
});

test("a node that is the parent already gets the Wi-Fi alone, again after a refusal", async () => {
  const { app, nodeSettings } = await start();
  orders.answer(app.world, { action: save, result: "_ErrorUnexpected", times: 2 });
  nodeSettings.set({ ssid: "Anchor" });
  app.sandbox.globalEvent.emit("radioInfo", nodeSettings.getRadios());
  await app.finish(nodeSettings.makeSetupVREXCalls());
  expect(app.world.router.networkName).toBe("Anchor");
});

test("after four attempts it gives up", async () => {
  const { app, nodeSettings } = await start();
  orders.answer(app.world, { action: "/core/Transaction", result: "_ErrorUnknownTarget", times: "always" });
  await expect(app.finish(nodeSettings.makeSetupVREXCalls())).rejects.toMatchObject({ retryTimeout: true });
  // One attempt and three retries. Each transaction holds this action once, and after this refusal
  // the settings are not sent alone as well.
  expect(app.asked().filter((action) => action === save)).toHaveLength(4);
});
