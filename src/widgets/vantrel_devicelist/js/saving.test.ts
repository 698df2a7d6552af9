/*
 * Runs the device screens against a simulated router and checks what a save leaves behind, on the
 * screen and in the router's own data. Two helpers lead to the printer's page and on to its
 * reservation. Trouble is arranged by staging answers to the LAN settings action, by changing the
 * router's entries directly, or by wrapping the transport.
 */
import { expect, test } from "vitest";
import { startApp } from "../../../../testing/startApp";
import type { DeviceEntry } from "../../../corvex-lib/corvex-vrex/actions/devicelist";

const setLan = "/router/SetLANSettings";

async function openPrinter() {
  const app = await startApp({ signedIn: "local", screen: "vantrel_devicelist" });
  await app.tap("Printer");
  return app;
}

/**
 * The tap itself makes the reservation. The dialogs have to be gone before the next screen is
 * looked for.
 */
async function reserved() {
  const app = await openPrinter();
  await app.tap("Reserve DHCP");
  await app.until(() => app.all("dialog").length === 0);
  await app.sees("Reserved IP");
  return app;
}

test("the title keeps the device's name while another is typed, and takes the saved one", async () => {
  const app = await openPrinter();
  await app.type(/name/i, "Inkwell");
  expect(app.texts(".page:not([inert]) h1")).toEqual(["Printer"]);
  await app.tap("Save");
  await app.until("Saved");
  expect(app.texts(".page:not([inert]) h1")).toEqual(["Inkwell"]);
});

test("a new icon keeps the name that another phone has given the device meanwhile", async () => {
  const app = await openPrinter();
  const printer = app.world.router.devices.find("Printer") as DeviceEntry;
  // Changed at the router while the app still shows Printer. If the icon's save sent the name
  // along as the app knew it, Copier would be lost.
  printer.properties = [{ name: "userDeviceName", value: "Copier" }];
  app.world.router.devices.touch(printer);
  await app.tap("Change Icon");
  await app.tap("Laptop");
  await app.tap("Save");
  await app.until("Saved");
  expect(printer.properties).toEqual([
    { name: "userDeviceName", value: "Copier" },
    { name: "userDeviceIcon", value: "laptop-pc" },
  ]);
});

test("a reservation that was not saved takes the place of an earlier success", async () => {
  const app = await openPrinter();
  await app.type(/name/i, "Inkwell");
  await app.tap("Save");
  await app.until("Saved");
  app.world.staging.add(setLan, { cut: "request", times: "always" });
  await app.tap("Reserve DHCP");
  await app.until(() => app.all(".failMsg").length > 0);
  // The exact list also proves that the earlier Saved is no longer shown beside the failure.
  expect(app.texts(".herald")).toEqual(["Your data has not been saved. Please try again."]);
});

test("a refused reservation is told also while a name is being edited", async () => {
  const app = await openPrinter();
  app.world.staging.add(setLan, { result: "_ErrorUnexpected" });
  await app.type(/name/i, "Inkwell");
  (document.activeElement as HTMLElement).blur();
  await app.tap("Reserve DHCP");
  // Exactly one notice, be it a dialog or a message on the page. The wait dialog does not count.
  await app.until(() => app.all("dialog:not(.waitDialog), .failMsg").length === 1);
});

// The first address lies outside 192.168.1.x, where the existing reservation is. The second lies
// inside it and is turned down with the same message.
test.each(["192.168.2.50", "192.168.1.1"])(
  "%s is no address for a device, and is not reserved",
  async (ipAddress) => {
    const app = await reserved();
    await app.tap("Reserved IP");
    await app.type("IP address", ipAddress);
    await app.tap("Save");
    await app.sees("This IP address is not in valid subnet.");
    expect(await app.valueIn("IP address")).toBe(ipAddress);
    // The router still holds the reservation made on the way here, so the rejected address was not
    // sent in its place.
    expect(app.world.router.settings.lan.dhcpSettings.reservations).toMatchObject([
      { ipAddress: "192.168.1.18" },
    ]);
  },
);

test("a reservation that the cache has lost is read again", async () => {
  const app = await reserved();
  await app.tap("Back");
  const { vrex } = await import("../../../corvex-lib/corvex-vrex");
  const { deviceCollection } = await import("../../../extensions/models/devicelist/deviceCollection");
  // The device list is fetched while the LAN settings are missing from the cache, yet the printer
  // must still show its reservation.
  vrex.cache.clear("/router/GetLANSettings");
  await app.finish(deviceCollection.fetch());
  await app.tap("Printer");
  await app.sees("Reserved IP");
});

test("an address counts as reserved also when the router is away for a minute after its yes", async () => {
  const app = await openPrinter();
  const { world } = app;
  const { transport } = world;
  // The router's answer is passed on unchanged. One second later the router restarts and stays
  // away for 70 seconds, so whatever the app asks after the yes may go unanswered.
  world.transport = async (target, request) => {
    const answer = await transport(target, request);
    if (new Headers(request.headers).get("X-VREX-Action")?.endsWith(setLan))
      world.clock.after(1000, () => world.router.restart(70_000));
    return answer;
  };
  await app.tap("Reserve DHCP");
  await app.until("Reserved");
  await app.sees("Reserved IP");
});
