/*
 * Covers two ways of steering traffic: priority for a device and port rules. The first journey
 * carries its result from one screen to another, as the measured speed becomes the limit for
 * prioritization. The second takes one rule through adding, changing and deleting, and reads the
 * router's settings after the change and again at the end.
 */
import { expect, test } from "vitest";
import { person } from "./person";

test("Maya checks her line, and gives the game console priority at that speed", async () => {
  const maya = await person({ signedIn: "local", screen: "vantrel_nodes_speed_test/selection" });
  await maya.checkAccess();
  await maya.tap("Router to Internet");
  await maya.tap("Start Speed Check");
  await maya.until("Testing download speed...");
  await maya.checkAccess();
  await maya.until("multiple Ultra HD movies");

  await maya.open("vantrel_prioritization");
  await maya.tap("Add a Device");
  await maya.toggle("Game console");
  await maya.checkAccess();
  await maya.tap("Save");
  await maya.until("312 Mbps");
  await maya.checkAccess();
  // The screen shows 312 Mbps while the router must hold the exact 312,400,000 bits per second, so
  // the rounded figure may not be what is saved.
  expect(maya.world.router.settings.qos).toMatchObject({
    isQoSEnabled: true,
    downstreamBandwidthbps: 312_400_000,
    deviceRules: [{ description: "Game console" }],
  });
});

test("Leo opens ports for a game, changes one, and closes them again", async () => {
  const leo = await person({ signedIn: "local", screen: "vantrel_port_settings" });
  // A function, so that each check reads the rules as they are at that moment and not a list from
  // before the last save.
  const held = () => leo.world.router.settings.portTriggers.rules;
  const port = (name: string) => leo.page.locator(`input[name="${name}Port"]`);
  await leo.tap("Port Range Triggering");
  await leo.tap("Add a rule");
  await leo.type("Application name", "Kart race");
  const ports = { firstTrigger: "6000", lastTrigger: "6001", firstForwarded: "7000", lastForwarded: "7005" };
  for (const [name, value] of Object.entries(ports)) await port(name).fill(value);
  await leo.checkAccess();
  await leo.tap("Save");
  await leo.until("Rule saved.");

  await leo.tap("Kart race");
  await port("lastForwarded").fill("7010");
  await leo.tap("Save");
  await leo.until("Changes saved.");
  // Only the last forwarded port was typed again, going from 7005 to 7010. The first trigger port
  // must still be 6000, and as a number although the form holds text.
  expect(held()).toMatchObject([
    { description: "Kart race", firstTriggerPort: 6000, lastForwardedPort: 7010 },
  ]);

  await leo.tap("Edit");
  await leo.toggle("Kart race");
  await leo.checkAccess();
  // The first Delete acts on the chosen rule and the second confirms it.
  await leo.tap("Delete");
  await leo.tap("Delete");
  await leo.until("Add a rule if you would like");
  expect(held()).toEqual([]);
});
