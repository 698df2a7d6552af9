/*
 * Updates the firmware, with success and with two kinds of failure, and then manages nodes and
 * their lights. The scene chosen for the person decides how the update goes, and the tests follow
 * the messages on the screen before they look into the router.
 */
import { expect, test } from "vitest";
import { newVersion } from "../simulator/features/firmware";
import { blinkingOf } from "../simulator/router/actions/nodes/blinking";
import { person } from "./person";

test("the dashboard's herald leads through an update, and the app is back with the new version", async () => {
  const maya = await person({ signedIn: "local", scene: "updateAvailable" });
  await maya.until("Important update available.");
  await maya.tap("Get it now");
  await maya.sees(newVersion);
  await maya.checkAccess();
  await maya.tap("Update Now");
  // Waits for the phases one after another, so a phase that is left out fails the test.
  for (const phase of ["Downloading...", "Installing...", "Restarting..."]) await maya.until(phase);
  await maya.until("Firmware was updated.");

  await maya.tap("Office");
  await maya.sees(newVersion);
  // Both nodes need the new version, not only the one that the app talks to.
  expect(maya.world.router.devices.nodes.map(({ unit }) => unit.firmwareVersion)).toEqual([
    newVersion,
    newVersion,
  ]);
});

test.each(["updateFails", "updateLosesRouter"] as const)("%s ends in a failure message", async (scene) => {
  const maya = await person({ signedIn: "local", scene });
  await maya.until("Important update available.");
  await maya.tap("Get it now");
  await maya.tap("Update Now");
  await maya.until("Downloading...");
  // The app may try for long before it gives up, so this wait has a far higher limit than the
  // others.
  await maya.until("Something went wrong and we can't talk to the server.", 8 * 60);
  await maya.seesNo("Restarting...");
  await maya.seesNo("Firmware was updated.");
});

test("Maya finds a weak node by its light, renames it, and dims all lights for the night", async () => {
  const maya = await person({ signedIn: "local", scene: "meshOfEight" });
  const { router } = maya.world;
  await maya.tap("Nodes");
  await maya.sees(maya.screen.getByLabel("Weak signal"));
  await maya.checkAccess();

  await maya.tap("Settings");
  await maya.tap("Node Name");
  await maya.tap("Boathouse");
  await maya.tap("Blink node light");
  await maya.sees("Stop blinking");
  await maya.type("Name", "Jetty");
  await maya.tap("Save");
  await maya.until("Saved");
  // Looks the node up by its new name: the light that blinks has to belong to the node just
  // renamed.
  expect(blinkingOf(router).deviceID).toBe(router.devices.find("Jetty")?.deviceID);

  await maya.tap("Back");
  // Waits for the list of nodes, or the second tap on Back could still hit the page that is being
  // left.
  await maya.sees("Garage");
  await maya.tap("Back");
  await maya.tap("Node Light");
  await maya.tap("Night mode");
  await maya.tap("Save");
  await maya.until("Node light setting changed");
  await maya.checkAccess();
  // Night mode is kept as a range over midnight, from 20 to 8, with the lights still enabled. The
  // blinking has ended by now, too.
  expect(router.settings.leds).toEqual({ Enable: true, StartingTime: 20, EndingTime: 8 });
  expect(blinkingOf(router).deviceID).toBeNull();
});
