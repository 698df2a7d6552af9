/*
 * Changes a router setting through the cloud in a simulated app and checks that the devices are
 * read again after the restart. Each test starts from `save`, which returns as soon as the app
 * reports success, while the router's network may still be down.
 */
import { test } from "vitest";
import { orders } from "../../../simulator/orders";
import { startApp } from "../../../testing/startApp";

async function save(screen: string, field: RegExp, value: string, wifi = 8) {
  const app = await startApp({ signedIn: "cloud", away: true, screen });
  orders.routerTakes(app.world, { wifi });
  await app.type(field, value);
  await app.tap("Save");
  await app.tap("Continue");
  await app.until(/saved/i);
  return app;
}

test("an open device takes its address in the router's new network", async () => {
  const app = await save("vantrel_local_network_settings", /^IP address$/, "10.0.5.1");
  await app.open("vantrel_devicelist");
  await app.tap("Printer");
  // The old address comes first, as the save ends before the restart.
  await app.sees("192.168.1.18");
  await app.until("10.0.5.18", 15);
});

// With 8 the devices are back for the first new read at 10 seconds, with 40 only for the second at
// 60. Waiting twice as long, 16 or 80, covers that read.
test.each([8, 40])(
  "the dashboard counts only the devices that are back after a new Wi-Fi password, %i s later",
  async (wifi) => {
    const app = await save("vantrel_wireless", /password/i, "row-away-2026", wifi);
    await app.open("vantrel_homescreen");
    await app.until("3 Devices", wifi * 2);
  },
);
