/*
 * Changes motion schedules, sensing devices and the main switch through the app, and compares the
 * result with the engine and the router. The tests open their screen directly through owner.
 * Failed saves and another phone's changes are ordered just before the tap that has to cope with
 * them.
 */
import { expect, test } from "vitest";
import { motionEngine } from "../simulator/features/motion";
import { orders } from "../simulator/orders";
import { sensingOf } from "../simulator/router/sensing";
import { person } from "./person";

const owner = (screen: string) =>
  person({ signedIn: "cloud", scene: "motionQuiet", screen: `vantrel_monitoring/${screen}` });

test("Maya makes a schedule over Saturday midnight, changes it at the second try, and deletes it", async () => {
  const maya = await owner("scheduleList");
  // The object is taken once and read again after each change, so the later comparisons rely on
  // the engine keeping the same settings object.
  const { settings, configId } = motionEngine(maya.world);
  await maya.tap("Create New Schedule");
  for (const day of ["Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"]) await maya.tap(day);
  await maya.tap("Stop motion alerts");
  await maya.page.getByRole("radio", { name: "6:00 pm", exact: true }).focus();
  // The list goes in quarters of an hour: 32 steps are 8 hours, from 6:00 pm to 2:00 am.
  for (let step = 0; step < 32; step++) await maya.page.keyboard.press("ArrowDown");
  await maya.tap("Done");
  await maya.tap("Save");
  await maya.until("Send motion alerts from:");
  // Minutes since Sunday midnight. Saturday 8:00 am is 6 * 1440 + 480 = 9120, and the week ends at
  // 10080. The two hours after midnight wrap round to the start of the week, as 0 to 120.
  expect(settings.schedules).toEqual([{ timeInstant: [0, 120, 9120, 10_080], active: true }]);

  await maya.tap(/^Sat\s+8/);
  await maya.tap("Monday");
  orders.answer(maya.world, { action: `PATCH /api/engineconfigs/${configId}`, result: "DOWN", status: 500 });
  await maya.tap("Save");
  await maya.until("Your changes were not saved.");
  await maya.tap("Save");
  await maya.until("Send motion alerts from:");
  // Monday adds 1440 + 480 = 1920 to 2 * 1440 + 120 = 3000, sorted in between the two parts of
  // Saturday.
  expect(settings.schedules).toEqual([{ timeInstant: [0, 120, 1920, 3000, 9120, 10_080], active: true }]);

  await maya.tap(/^Mon\s+Sat/);
  const leos = { timeInstant: [3360, 3960], active: true };
  // Written while the app already shows its schedule, so deleting must remove Maya's alone and
  // keep the one that came in meanwhile.
  orders.anotherPhoneWrites(maya.world, { schedules: [leos, ...settings.schedules] });
  await maya.tap("Delete this Schedule");
  await maya.until("Send motion alerts from:");
  expect(settings.schedules).toEqual([leos]);
});

test("Maya removes the thermostat, searches, and adds the front door", async () => {
  const maya = await owner("manageDevices");
  const { router } = maya.world;
  orders.motionScanGoes(maya.world, { seconds: 10 });
  await maya.tap("Thermostat");
  await maya.tap("Remove device");
  await maya.sees("Are you sure");
  await maya.tap("Remove device");
  // Removing a device stops the engine for a while. Waiting for the stop first keeps the next wait
  // from being met by the engine as it ran before.
  await maya.until(() => sensingOf(router).bots.length === 1 && !motionEngine(maya.world).running);
  await maya.until(() => motionEngine(maya.world).running);

  await maya.tap("Add smart home device");
  // The search of before has found the thermostat, too.
  await maya.sees("Thermostat");
  await maya.tap("Search again");
  await maya.toggle("Front door");
  await maya.tap(/^Add$/);
  await maya.until("Welcome to Vantrel Vigil!");
  expect(sensingOf(router).bots).toEqual(
    ["Kitchen speaker", "Front door"].map((name) => router.devices.find(name)?.deviceID),
  );
});

test("Maya switches sensing off, and router and engine both know", async () => {
  const maya = await owner("settings");
  await maya.toggle("Vantrel Vigil");
  await maya.until(() => !motionEngine(maya.world).run);
  expect(maya.world.router.settings.motionSensing.isMotionSensingEnabled).toBe(false);
});
