import { DateTime } from "luxon";
import { expect, test } from "vitest";
import { motionEngine } from "../../../../../simulator/features/motion";
import { orders } from "../../../../../simulator/orders";
import type { World } from "../../../../../simulator/world";
import { startApp } from "../../../../../testing/startApp";

const daysAgo = ({ clock }: World, days: number) =>
  DateTime.fromMillis(clock.now(), { locale: "en-US" }).minus({ days }).set({ hour: 9, minute: 30 });
const titleOf = (world: World, days: number) => daysAgo(world, days).toLocaleString(DateTime.DATE_FULL);
const historyRequest = (world: World) => `GET /api/engines/${motionEngine(world).id}/histories/v2`;

async function openHistory() {
  const app = await startApp({
    signedIn: "cloud",
    scene: "motionQuiet",
    screen: "vantrel_monitoring/historical",
  });
  const at = daysAgo(app.world, 1);
  orders.somebodyMoved(app.world, { at: String(at), near: "Thermostat", seconds: 90 });
  orders.somebodyMoved(app.world, { at: String(at.plus({ hours: 2 })), near: "Office" });
  await app.until(titleOf(app.world, 0));
  return app;
}

test("a day is listed newest first: for the whole home, by device, and for one device", async () => {
  const app = await openHistory();
  // Perhaps nothing has sensed.
  await app.seesNo("No Motion");
  await app.tap("Previous");
  await app.until("Motion detected");
  expect(app.texts(".motionEvents .subtitle")).toEqual(["10min", "2min"]);
  await app.tap("Show each device");
  await app.until("Thermostat");
  expect(app.texts(".motionEvents .title")).toEqual(["Office", "Thermostat"]);

  await app.tap("All devices");
  await app.tap("Thermostat");
  await app.tap("Done");
  await app.until(() => app.texts(".motionEvents .title").join() === "Thermostat");

  await app.tap("sensitivity settings");
  await app.until("Extra High");
  await app.back();
  await app.until(titleOf(app.world, 0));
  expect(app.texts(".deviceSelector")).toEqual(["Thermostat"]);
});

test("a failed request skips no day, and a late answer does not replace a newer one", async () => {
  const app = await openHistory();
  const { world } = app;
  orders.answer(world, { action: historyRequest(world), result: "DOWN", status: 500 });
  await app.tap("Previous");
  await app.wait(2);
  await app.tap("Previous");
  await app.until(titleOf(world, 1));

  orders.answer(world, { action: historyRequest(world), delay: 5000 });
  await app.tap("Week");
  await app.tap("Day");
  await app.wait(8);
  expect(app.all(".weekYAxis")).toEqual([]);
});

test("a long absence keeps the week that was shown, and moves today on", async () => {
  const app = await openHistory();
  const { world } = app;
  const sleep = async (hours: number) => {
    orders.phonePauses(world);
    await app.wait(hours * 3600);
    orders.phoneResumes(world);
    await app.wait(10);
  };
  await sleep(24);
  await app.until(titleOf(world, 0));
  await app.tap("Week");
  await app.until(() => app.all(".weekYAxis").length > 0);
  await app.tap("Previous");
  await app.wait(2);
  const title = app.texts(".dateTitle");
  await sleep(1);
  expect([app.texts(".dateTitle"), app.all(".weekYAxis").length]).toEqual([title, 1]);
});

test("with sensing off the history still shows, and its banner switches it on", async () => {
  const app = await openHistory();
  orders.anotherPhoneWrites(app.world, { run: false });
  await app.until("Vantrel Vigil is OFF.");
  await app.tap("Turn it back ON");
  await app.until(() => motionEngine(app.world).running);
  await app.seesNo("Vantrel Vigil is OFF.");
});

test("the main screen leads to the history and back, and the history to one device's warning", async () => {
  const app = await startApp({
    signedIn: "cloud",
    scene: ["motionQuiet", "officeOffline"],
    screen: "vantrel_monitoring",
  });
  await app.until("Welcome to Vantrel Vigil!");
  await app.tap("Close");
  await app.tap("Motion History");
  for (const name of ["All devices", "Office", "Done"]) await app.tap(name);
  await app.until("This device is offline.");
  await app.wait(1);
  await app.back();
  await app.until(() => app.path === "vantrel_monitoring");
});

test("an answer without a list of events is a day without motion", async () => {
  const app = await openHistory();
  app.world.staging.add(historyRequest(app.world), { result: "OK", output: { start: 0, end: 1 } });
  await app.tap("Previous");
  await app.until(titleOf(app.world, 1), 5);
});

test("a malformed event is skipped", async () => {
  const app = await openHistory();
  const activityLevels = [
    ["", null, 60],
    ["", String(daysAgo(app.world, 1)), 120],
  ];
  app.world.staging.add(historyRequest(app.world), { result: "OK", output: { activityLevels } });
  await app.tap("Previous");
  await app.until("2min", 5);
});

test("the calendar offers another try after a failure, and draws its months without summaries too", async () => {
  const app = await openHistory();
  const request = `GET /api/engines/${motionEngine(app.world).id}/histories/monthly/v2`;
  app.world.staging.add(request, { result: "DOWN", status: 500, times: "always" });
  await app.tap("Calendar");
  await app.until("Try again", 5);
  app.world.staging.clear();
  app.world.staging.add(request, { result: "OK", output: {}, times: "always" });
  await app.tap("Try again");
  await app.until(() => app.all(".month").length > 1, 5);
});

test("a late failure of the calendar's earlier visit is not told while the new one reads", async () => {
  const app = await openHistory();
  const request = `GET /api/engines/${motionEngine(app.world).id}/histories/monthly/v2`;
  app.world.staging.add(request, { result: "DOWN", status: 500, delay: 5000 });
  app.world.staging.add(request, { result: "OK", output: {}, delay: 10_000 });
  await app.tap("Calendar");
  await app.back();
  await app.tap("Calendar");
  await app.wait(7);
  expect(app.all(".retry")).toEqual([]);
  await app.until(() => app.all(".month").length > 1);
});
