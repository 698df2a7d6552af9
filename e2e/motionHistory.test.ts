/*
 * Checks the motion history and the sensitivity slider in the signed-in app. The first test writes
 * a day of past motion into the world, finds that day through the calendar, and compares the list
 * with what was written, before and after choosing a device.
 */
import { DateTime } from "luxon";
import { expect, test } from "vitest";
import { motionEngine } from "../simulator/features/motion";
import { orders } from "../simulator/orders";
import { person } from "./person";

test("the owner looks back over a week, picks a day in the calendar, and scrolls along it", async () => {
  const owner = await person({
    signedIn: "cloud",
    scene: "motionQuiet",
    screen: "vantrel_monitoring/historical",
  });
  const { page, world } = owner;
  // Counts back from the simulator's clock, not the computer's, so that the day agrees with what
  // the app takes for today.
  const day = DateTime.fromMillis(world.clock.now(), { locale: "en-US" }).minus({ days: 10 }).startOf("day");
  // The hours 6 to 21 make 16 events, hence the 16 rows expected below.
  for (let hour = 6; hour < 22; hour++) orders.somebodyMoved(world, { at: String(day.set({ hour })) });
  await owner.tap("Week");
  await owner.sees(page.locator(".weekYAxis"));

  await owner.tap("Calendar");
  await owner.tap(page.locator('button[part~="marked"]'));
  await owner.sees(day.toLocaleString(DateTime.DATE_FULL));
  const rows = page.locator(".motionEvents .row");
  expect(await rows.count()).toBe(16);
  await owner.wait(1);
  await owner.checkAccess();

  // A quarter of the day's width lies before 6 am.
  await page
    .locator(".chartHistory")
    .evaluate((chart) => chart.scrollTo((2 * chart.clientWidth - 40) / 4, 0));
  // Scrolling the chart has to bring the list along, until its last row has moved up into sight,
  // while the timeline stays on the screen.
  await owner.poll(async () => (await rows.last().boundingBox())?.y).toBeLessThan(800);
  expect((await page.locator(".timeline").boundingBox())?.y).toBeGreaterThan(0);

  await owner.tap("All devices");
  await owner.tap(page.locator(".wheelEntry", { hasText: "Living room" }));
  await owner.tap("Done");
  await owner.poll(() => rows.first().innerText()).toContain("Living room");
  expect(await rows.count()).toBe(16);
});

test("the owner lowers the sensitivity with a tap on the slider", async () => {
  const owner = await person({
    signedIn: "cloud",
    scene: "motionQuiet",
    screen: "vantrel_monitoring/sensitivity",
  });
  // The position counts from the slider's top left corner. A tap there has to give the 8 expected
  // below.
  await owner.page.getByRole("slider").tap({ position: { x: 22, y: 32 } });
  await owner.tap("Save");
  await owner.until("Saved");
  expect(motionEngine(owner.world).settings.overallSensitivity).toBe(8);
});
