import { test } from "vitest";
import { startApp } from "../../../testing/startApp";

async function save(screen: string, field: RegExp, value: string) {
  const app = await startApp({ signedIn: "cloud", away: true, screen });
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
  await app.sees("192.168.1.18");
  await app.until("10.0.5.18", 15);
});

test("the dashboard counts only the devices that are back after a new Wi-Fi password", async () => {
  const app = await save("vantrel_wireless", /password/i, "row-away-2026");
  await app.open("vantrel_homescreen");
  await app.until("3 Devices", 15);
});
