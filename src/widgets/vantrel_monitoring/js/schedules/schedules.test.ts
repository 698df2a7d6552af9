/*
 * Runs the schedule list and its editor in the started app, with a simulated world behind it that
 * holds the router, the cloud and the motion engine. All but the last test begin with openList,
 * which puts schedules and clock settings into that world before the list is shown. The tests then
 * tap through the screens and mostly compare what the engine holds afterwards, not just what the
 * page says. Assigning to engine.settings.schedules in mid-test plays another phone, while
 * orders.answer makes one request fail or lose its answer.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { motionEngine } from "../../../../../simulator/features/motion";
import { orders } from "../../../../../simulator/orders";
import { type App, startApp } from "../../../../../testing/startApp";

/**
 * Times are minutes since Sunday 0:00, in pairs of start and end: 1920 = 1440 + 480 is Monday 8:00
 * am and 2520 is Monday 6:00 pm. Several tests share these two objects, so change a copy, as in {
 * ...tuesday, active: false }.
 */
const monday = { timeInstant: [1920, 2520], active: true };
const tuesday = { timeInstant: [3360, 3960], active: true };
const notSaved = "Your changes were not saved.";
/**
 * A text of the list page. Waiting for it proves that a save or delete has left the editor.
 */
const listed = "Send motion alerts from:";

async function openList(schedules = [monday, tuesday], clock = {}) {
  const app = await startApp({
    signedIn: "cloud",
    scene: "motionQuiet",
    screen: "vantrel_monitoring/scheduleList",
    arrange(world) {
      Object.assign(motionEngine(world).settings, { schedules });
      Object.assign(world.router.settings.clock, clock);
    },
  });
  await app.until("Create New Schedule");
  return { app, engine: motionEngine(app.world) };
}

/** The write arrives, but neither its answer nor that of the read after it. */
async function saveUnconfirmed(app: App): Promise<void> {
  const { configId, id } = motionEngine(app.world);
  orders.answer(app.world, { action: `PATCH /api/engineconfigs/${configId}`, cut: "answer" });
  await app.tap("Save");
  // Ordered only after the tap, because writeSchedules reads the configuration once before it
  // writes. It is the read after the write whose answer has to be lost.
  orders.answer(app.world, { action: `GET /api/engines/${id}/engineconfig`, cut: "answer" });
  await app.until("We can't tell");
}

test("a schedule over Saturday midnight is made", async () => {
  const { app, engine } = await openList([]);
  await app.tap("Create New Schedule");
  // A new schedule starts with Monday to Friday chosen, so the first five taps clear those days
  // and the sixth adds Saturday.
  for (const day of ["Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"]) await app.tap(day);
  for (const name of ["Start motion alerts", "10:00 pm", "Next", "2:00 am (Next day)", "Done", "Save"])
    await app.tap(name);
  await app.until(listed);
  // Saturday 10:00 pm is 6 * 1440 + 1320 = 9960 and the week ends at 10080. The two hours after
  // midnight wrap round to Sunday, 0 to 120, and come first because the pairs are in ascending
  // order.
  expect(engine.settings.schedules).toEqual([{ timeInstant: [0, 120, 9960, 10_080], active: true }]);
  await app.sees("Next Day");
});

test("a save that arrived although its answer was lost is not added twice", async () => {
  const { app, engine } = await openList([]);
  await app.tap("Create New Schedule");
  await saveUnconfirmed(app);
  await app.wait(2);
  // The engine already holds the schedule from the first save, so this one has to recognise it
  // instead of adding a second.
  await app.tap("Save");
  await app.until(listed);
  expect(engine.settings.schedules).toHaveLength(1);
});

test("the right schedule is deleted after another phone has reordered the list", async () => {
  const { app, engine } = await openList();
  await app.tap(/^Mon/);
  await app.until("Edit Schedule");
  // Monday was opened at position 0, where Tuesday now stands. A delete by the remembered position
  // would remove the wrong one.
  engine.settings.schedules = [tuesday, monday];
  await app.tap("Delete this Schedule");
  await app.until(listed);
  expect(engine.settings.schedules).toEqual([tuesday]);
});

test("a schedule that another phone has deleted is not saved over another one", async () => {
  const { app, engine } = await openList();
  await app.tap(/^Mon/);
  await app.tap("Friday");
  // Nothing is left to replace: indexOfSchedule gives -1 for Monday and replacedAt then gives
  // undefined, which writeSchedules turns into a failure. Position 0 would have overwritten
  // Tuesday.
  engine.settings.schedules = [tuesday];
  await app.tap("Save");
  await app.until(notSaved);
  expect(engine.settings.schedules).toEqual([tuesday]);
});

test("a refused switch goes back, and does not go out with the next write", async () => {
  const { app, engine } = await openList();
  orders.answer(app.world, {
    action: `PATCH /api/engineconfigs/${engine.configId}`,
    result: "DOWN",
    status: 500,
  });
  await app.toggle(/^Mon/);
  await app.until(notSaved);
  expect(await app.isOn(/^Mon/)).toBe(true);
  await app.toggle(/^Tue/);
  await app.wait(5);
  // The list is written whole, so a refused change left in the page's copy would show up here as
  // an inactive Monday.
  expect(engine.settings.schedules).toEqual([monday, { ...tuesday, active: false }]);
  await app.seesNo(notSaved);
});

test("an edit survives the way to the time zone and back, and no other way", async () => {
  const { app } = await openList();
  const days = () => app.texts('.days [aria-pressed="true"]');
  await app.tap(/^Mon/);
  await app.tap("Friday");
  await app.tap("Edit");
  await app.until("Time Zone");
  await app.back();
  await app.until("Edit Schedule");
  expect(days()).toEqual(["M", "F"]);

  await app.tap("Edit");
  await app.until("Time Zone");
  // Leaves by opening the list instead of going back, which must drop the unsaved Friday.
  await app.open("vantrel_monitoring/scheduleList");
  await app.tap(/^Tue/);
  await app.until("Edit Schedule");
  expect(days()).toEqual(["T"]);
});

test("the interval is written in seconds", async () => {
  const { app, engine } = await openList();
  for (const name of ["an alert will be sent every", "20", "Done"]) await app.tap(name);
  await app.wait(5);
  // 20 minutes * 60 = 1200, while the page goes on showing minutes.
  expect(engine.settings.notificationInterval).toBe(1200);
  await app.sees("20 min");
});

test("the list warns while alerts cannot reach this phone", async () => {
  const { app } = await openList();
  const forbidden = "Notifications from Vantrel are OFF";
  // The permission changes while the app is paused, as it does when the user is away in the
  // phone's settings, so the app can notice it only on its return.
  const returnAllowing = async (allows: boolean) => {
    orders.phonePauses(app.world);
    orders.phoneAllowsNotifications(app.world, { allows });
    orders.phoneResumes(app.world);
    await app.wait(3);
  };
  await app.wait(20);
  await returnAllowing(false);
  await app.tap("Go To Settings");
  await app.until(forbidden);
  await returnAllowing(true);
  await app.seesNo(forbidden);

  // "Not Now" was the answer to the first question about notifications, so the phone was never registered.
  const off = "Motion alerts are OFF in the Vantrel app.";
  await app.sees(off);
  await app.tap("Notifications screen");
  await app.wait(3);
  await app.toggle(/Motion/);
  await app.wait(15);
  await app.open("vantrel_monitoring/scheduleList");
  await app.wait(5);
  await app.seesNo(off);

  // As after a log-out
  for (const { owner } of app.world.cloud.networks) delete owner.preferences.notifications;
  await app.open("vantrel_notifications");
  await app.open("vantrel_monitoring/scheduleList");
  await app.until(off);
});

test("a save that arrived unanswered is still found after a later one was refused", async () => {
  const { app, engine } = await openList([]);
  const action = `PATCH /api/engineconfigs/${engine.configId}`;
  await app.tap("Create New Schedule");
  await saveUnconfirmed(app);
  await app.wait(2);
  await app.tap("Friday");
  orders.answer(app.world, { action, result: "DOWN", status: 500 });
  await app.tap("Save");
  await app.wait(5);
  await app.tap("Save");
  await app.until(listed);
  // The first save stored five days, thus 10 numbers, and without Friday there are 8. Had the
  // refusal made the editor forget the unconfirmed save, the list would hold both schedules.
  expect(engine.settings.schedules.map(({ timeInstant }) => timeInstant.length)).toEqual([8]);
});

test("a new schedule never replaces an older one that had the same times", async () => {
  const weekdays = {
    timeInstant: [1920, 2520, 3360, 3960, 4800, 5400, 6240, 6840, 7680, 8280],
    active: true,
  };
  // The older schedule has exactly the times that a new one starts with. After the refused save, a
  // search by times alone would find it and take it for the new one.
  const { app, engine } = await openList([weekdays]);
  await app.tap("Create New Schedule");
  orders.answer(app.world, {
    action: `PATCH /api/engineconfigs/${engine.configId}`,
    result: "DOWN",
    status: 500,
  });
  await app.tap("Save");
  await app.until(notSaved);
  await app.tap("Friday");
  await app.tap("Save");
  await app.until(listed);
  expect(engine.settings.schedules).toEqual([
    { timeInstant: weekdays.timeInstant.slice(0, 8), active: true },
    weekdays,
  ]);
});

test("a new schedule that shows late outlives a change right after it", async () => {
  const { app, engine } = await openList([monday]);
  // The service shows a write only after 3 seconds, so the switch below is tapped while its list
  // may still lack the new schedule. Writing that list back would delete it.
  orders.engineTakes(app.world, { write: 3 });
  await app.tap("Create New Schedule");
  await app.tap("Save");
  await app.until(listed);
  await app.toggle(/^Mon 8/);
  await app.wait(10);
  expect(engine.settings.schedules).toMatchObject([{ active: true }, { ...monday, active: false }]);
});

test("of two equal schedules the tapped one is switched", async () => {
  const { app, engine } = await openList([monday, monday]);
  // Both rows have the same text, so the second switch is clicked by position. A search by content
  // alone would find the first.
  (app.all(".switch")[1] as HTMLElement).click();
  await app.wait(5);
  expect(engine.settings.schedules.map(({ active }) => active)).toEqual([true, false]);
});

test("a router that takes the phone's time zone goes on to the editor, which saves once the engine runs", async () => {
  vi.stubEnv("TZ", "Europe/Paris");
  // Runs even if the test fails, so that the time zone does not leak into later tests.
  onTestFinished(() => void vi.unstubAllEnvs());
  const { app, engine } = await openList([], { timeZoneID: "FJT-12-NO-DST" });
  await app.tap("Create New Schedule");
  await app.tap("Update router time");
  await app.until("On these days");
  await app.sees("Please wait...");
  await app.wait(25);
  await app.tap("Save");
  await app.until(listed);
  expect(engine.settings.schedules).toHaveLength(1);
});

test("a long visit is no time-zone conflict, although an iPhone's web view does not poll the router's clock", async () => {
  const app = await startApp({
    signedIn: "cloud",
    platform: "iPhone",
    scene: "motionQuiet",
    screen: "vantrel_monitoring/scheduleList",
  });
  await app.wait(2000);
  await app.tap("Create New Schedule");
  await app.until("On these days", 5);
});
