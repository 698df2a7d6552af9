/*
 * Runs the whole app against a simulated home and checks the harness along with it. Each test gets
 * its own app and world from `startApp`, acts through what the screen offers, then compares the
 * screen with the world's state. Time is virtual, so waits cost little real time.
 */
import { expect, test } from "vitest";
import { orders } from "../simulator/orders";
import { startApp } from "./startApp";

test.each([
  { signedIn: "local" },
  { signedIn: "cloud" },
  { signedIn: "cloud", away: true },
  { signedIn: "local", platform: "iPhone" },
  { signedIn: "cloud", away: true, platform: "iPhone" },
] as const)("starts as %j on a screen, from which the way leads back to the dashboard", async (options) => {
  const app = await startApp({ ...options, screen: "vantrel_devicelist" });
  await app.sees("Leo's tablet");
  await app.tap("Back");
  await app.sees("Harbour Home is Online");
  // The key's presence decides, not its value: only the rows with `away` may send such requests,
  // and a cloud sign-in at home must send none.
  expect(app.world.log.count("POST /VREX/") > 0).toBe("away" in options);
  expect(app.errors).toEqual([]);
});

test("a save across a restart of the Wi-Fi reaches the router", async () => {
  const app = await startApp({ signedIn: "local", screen: "vantrel_guest_access" });
  await app.toggle("Guest Access");
  await app.type("Wi-Fi Name", "Sea breeze");
  await app.tap("Save");
  // `until` allows 120 virtual seconds, where `sees` would give up after 5.
  await app.until("Saved");
  expect(await app.isOn("Guest Access")).toBe(true);
  expect(app.world.router.settings.guestNetwork.radios[0]?.guestSSID).toBe("Sea breeze");
});

test("the app loads anew when it restarts itself, while the home's time goes on", async () => {
  const app = await startApp();
  await app.tap("Log in");
  await app.tap("Use router password");
  await app.type("Enter router password", "Harbour-2026!");
  await app.tap("Log in");
  await app.until("Harbour Home is Online");
  // Set before the logout on the world's clock, which `unload` reschedules after clearing all
  // timers; otherwise the reload would drop it.
  app.world.clock.after(20_000, () => orders.cloudGoesDown(app.world));

  await app.tap("Menu");
  await app.tap("Log out");
  await app.until("Already using a Vantrel product?");
  expect(app.restarts).toBe(1);
  await app.wait(20);
  expect(app.world.cloud.isUp).toBe(false);
});

test("a screen that was left cannot be seen, and one beneath a dialog cannot be tapped", async () => {
  const app = await startApp({ signedIn: "local", screen: "vantrel_devicelist" });
  // The error quotes the screen, so the pattern also proves that the device list is showing.
  await expect(app.sees("Harbour Home is Online")).rejects.toThrow(/The screen says: .*Leo's tablet/);
  void app.sandbox.dialog.alert({ title: "Stop", message: "Read this", buttonLabels: { cancel: "OK" } });
  await expect(app.tap("Leo's tablet")).rejects.toThrow('Within reach: ["OK"]');
});
