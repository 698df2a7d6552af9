/*
 * Plays three journeys through the Wi-Fi settings: joining devices by WPS, running the channel
 * finder and filtering by MAC address. Each test makes its own person and so its own world. Taps
 * and waits drive the app, while the closing expectations read the simulated router, so a screen
 * that merely claims success is not enough.
 */
import { expect, test } from "vitest";
import { orders } from "../simulator/orders";
import { channelScanOf } from "../simulator/router/actions/nodes/channels";
import { person } from "./person";

test("Maya connects a printer by its WPS button, and a camera by its PIN", async () => {
  const maya = await person({ signedIn: "local", screen: "vantrel_wireless" });
  await maya.tap("Connect a Device With WPS");
  await maya.sees("Use a PIN");
  await maya.checkAccess();
  await maya.tap("Connect");
  await maya.until("You now have 2 minutes");
  // The printer tries only after the app has announced the two minutes, so the attempt falls
  // within them.
  orders.deviceTriesWps(maya.world, { name: "Label printer" });
  await maya.until("Device Connected");

  await maya.tap("Use a PIN");
  await maya.type("PIN", "12345670");
  await maya.tap("Connect");
  await maya.until("Trying to connect to your device.");
  // The camera brings the same PIN that was typed into the app above.
  orders.deviceTriesWps(maya.world, { name: "Garden camera", pin: "12345670" });
  await maya.until("Device Connected");
  // A camera that is not found gives undefined, which fails here as well.
  expect(maya.world.router.devices.find("Garden camera")?.connections).toHaveLength(1);
});

test("the channel finder runs, and tells Maya what it changed", async () => {
  const maya = await person({ signedIn: "local", screen: "vantrel_wireless" });
  await maya.tap("Advanced Wi-Fi Settings");
  await maya.tap("Channel Finder");
  await maya.tap("Scan Channels");
  // The 200 seconds replace the default limit of `until`.
  await maya.until("We optimized this node:", 200);
  await maya.tap("Technical details");
  await maya.sees("149");
  await maya.checkAccess();
  expect(channelScanOf(maya.world.router).movedNode).toBe(maya.world.router.devices.find("Office")?.deviceID);
});

test("the MAC filter warns Maya before it locks her phone out", async () => {
  const maya = await person({ signedIn: "local" });
  await maya.tap("Menu");
  await maya.tap("Advanced Settings");
  await maya.tap("Wi-Fi MAC Filters");
  await maya.tap("Edit");
  await maya.tap("Off");
  await maya.tap(/^Allow Access/);
  await maya.tap("Save");
  await maya.sees("This will deny access for the device you are currently using.");
  // Leaves the warning without agreeing to it, so that the phone can be put on the list first.
  await maya.back();

  await maya.tap("Select from device list");
  await maya.toggle("Maya's phone");
  await maya.tap("Done");
  await maya.sees("Filtered Devices");
  await maya.checkAccess();
  await maya.tap("Save");
  await maya.tap("Yes");
  await maya.until("Saved");
  const { settings, devices } = maya.world.router;
  expect(settings.macFilter.macFilterMode).toBe("Allow");
  // Once the filter is saved, WPS must be off too.
  expect(settings.wps.enabled).toBe(false);
  expect(devices.admitsPhone).toBe(true);
});
