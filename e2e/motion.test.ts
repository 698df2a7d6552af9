/*
 * Follows live motion sensing from the switch to the moving wave, and through a broken push
 * channel. Orders make somebody move or disturb the channel, and the tests compare the screen with
 * the engine, the router and the cloud's log.
 */
import { expect, test } from "vitest";
import { pushServiceOf } from "../simulator/cloud/motion/push";
import { motionEngine } from "../simulator/features/motion";
import { orders } from "../simulator/orders";
import { person } from "./person";

test("Maya switches sensing on, and sees Leo walk through the kitchen", async () => {
  const maya = await person({
    signedIn: "cloud",
    scene: "motionQuiet",
    // Sensing has to be off at the start, or there would be nothing to turn back on.
    arrange: (world) => orders.anotherPhoneWrites(world, { run: false }),
  });
  const { world, page } = maya;
  await maya.tap("Vantrel Vigil");
  await maya.until("Welcome to Vantrel Vigil!");
  await maya.checkAccess();
  await maya.tap(/^Close$/);
  await maya.tap("Turn it back ON");
  await maya.until("No Motion");
  expect([world.router.settings.motionSensing.isMotionSensingEnabled, motionEngine(world).running]).toEqual([
    true,
    true,
  ]);

  orders.somebodyMoves(world, { near: "Kitchen speaker", seconds: 600, strength: 95 });
  await maya.until("Motion Detected");
  await maya.seesNo("Please wait...");
  expect(await page.locator(".legendEntry.active").allInnerTexts()).toEqual(["Kitchen speaker"]);
  // The wave takes time to grow, so its height is polled until it passes 120 pixels.
  await maya
    .poll(async () => (await page.locator(".wave.active > path").boundingBox())?.height)
    .toBeGreaterThan(120);
  await maya.checkAccess();

  await maya.back();
  await maya.until(async () =>
    /On$/.test(await page.locator(".tile.vantrel_monitoring .subtitle").innerText()),
  );
  // Leaving the live view has to end the watching and close its push connection.
  await maya.until(() => !motionEngine(world).isWatched && pushServiceOf(world.cloud).connections === 0);
});

test("the channel drops and is refused once, and the live view comes back by itself", async () => {
  const maya = await person({ signedIn: "cloud", scene: "motionQuiet", screen: "vantrel_monitoring" });
  const { world } = maya;
  await maya.tap(/^Close$/);
  await maya.until("No Motion");

  // The refusal is laid out before the drop, so that the first attempt to reconnect runs into it.
  // The log then reads 200 for the first opening, 403 for the refused attempt and 200 for the
  // next.
  orders.subscriptionIsRefused(world);
  orders.pushChannelDrops(world);
  orders.somebodyMoves(world, { seconds: 600 });
  await maya.until("Motion Detected");
  const authorizations = world.log.entries.filter(({ what }) => what.endsWith("/pusherauth"));
  expect(authorizations.map(({ result }) => result)).toEqual(["200", "403", "200"]);
});
