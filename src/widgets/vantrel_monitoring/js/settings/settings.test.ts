/*
 * Drives the settings page and the sensitivity page in the started app and checks what reaches the
 * simulated router and engine. Waits are in seconds and have to outlast the simulated service's
 * delays.
 */
import { expect, test } from "vitest";
import { motionEngine } from "../../../../../simulator/features/motion";
import { orders } from "../../../../../simulator/orders";
import { startApp } from "../../../../../testing/startApp";

test("the switch stops and starts router and engine", async () => {
  const app = await startApp({
    signedIn: "cloud",
    scene: "motionQuiet",
    screen: "vantrel_monitoring/settings",
  });
  const state = () => [
    app.world.router.settings.motionSensing.isMotionSensingEnabled,
    motionEngine(app.world).running,
  ];
  await app.until("Motion Sensitivity");
  await app.toggle("Vantrel Vigil");
  // Longer than the 5 seconds that the page itself waits for the engine to stop.
  await app.wait(8);
  expect(state()).toEqual([false, false]);
  expect(app.all(".row.navigate")).toHaveLength(0);
  await app.toggle("Vantrel Vigil");
  await app.wait(15);
  expect(state()).toEqual([true, true]);
  expect(app.all(".row.navigate")).toHaveLength(2);
});

// Medium is written as 8 * 4 = 32. A write that never shows counts as not saved, and the engine
// keeps its 88, Extra High.
test.each([
  [0.5, "Saved", 32],
  ["never", "Your changes were not saved.", 88],
] as const)("a level that the service shows after %s seconds: %s", async (write, message, held) => {
  const app = await startApp({
    signedIn: "cloud",
    scene: "motionQuiet",
    screen: "vantrel_monitoring/sensitivity",
  });
  orders.engineTakes(app.world, { write });
  await app.until("Extra High");
  expect(app.all(".save")).toEqual([]);
  const [slider] = app.all('[type="range"]') as HTMLInputElement[];
  Object.assign(slider ?? {}, { value: "2" });
  // Setting the value from code fires no event, so the page has to be told.
  slider?.dispatchEvent(new Event("input"));
  await app.sees("Medium");
  await app.tap("Save");
  await app.until(message);
  expect(motionEngine(app.world).settings.overallSensitivity).toBe(held);
});

// The first schedule fills the whole week and is current at any minute. In the second,
// notification is false, so even a running schedule is not called current.
test.each([
  { timeInstant: [0, 10_080], notification: true, shown: "Current Schedule:" },
  { timeInstant: [1920, 2520], notification: false, shown: "Next Schedule:" },
])("a schedule over the minutes $timeInstant is the $shown", async ({ timeInstant, notification, shown }) => {
  const schedules = [{ timeInstant, active: true }];
  const app = await startApp({
    signedIn: "cloud",
    scene: "motionQuiet",
    screen: "vantrel_monitoring/settings",
    arrange: (world) => Object.assign(motionEngine(world).settings, { schedules, notification }),
  });
  await app.until(shown, 10);
});
