/*
 * Drives the schedule screens through the running app against a simulated router, and checks both
 * what the screen shows and what the router has stored. Most tests start from a device whose week
 * holds the school nights, shown as `nightsRow`; others arrange an open or fully blocked week
 * first. Failures and delays are staged for a request just before the step that sends it. The
 * order of the taps matters, since each continues on the screen that the last one left.
 */
import { describe, expect, it, test } from "vitest";
import { schoolNights } from "../../../../simulator/features/parentalControls";
import { orders } from "../../../../simulator/orders";
import {
  isBlocked,
  leo,
  notSaved,
  openLeo,
  propertiesOf,
  rulesOf,
  setRules,
} from "../../../../testing/parentalControls";
import type { App } from "../../../../testing/startApp";
import { DAY_BLOCKED, DAY_UNBLOCKED, defaultSchedule, weekOf } from "../../../corvex-lib/corvex-util/week";

const list = "vantrel_parental_controls/scheduledPause";
const nightsRow = "8:00 pm – 6:00 am Next Day Sun, Mon, Tues, Wed, Thurs";
/**
 * Undefined when the router holds no rule, which is how an open week may be stored.
 */
const weekOn = (app: App) => rulesOf(app)[0]?.wanSchedule;

async function openList() {
  const app = await openLeo();
  await app.tap("Schedule a Pause");
  return app;
}

async function pick(app: App, row: string, time: string) {
  await app.tap(row);
  await app.tap(time);
  await app.tap("Done");
}

/**
 * Also serves the buttons that save at once, such as deleting or pausing. The wait lets the
 * requests finish before anything is checked.
 */
async function save(app: App, button = "Save") {
  await app.tap(button);
  await app.wait(3);
}

// A schedule that blocks every slot looks like a manual pause in the week alone, so it has to keep
// its row and its switch.
test("a schedule that pauses the whole week can be switched off and on, and deleted", async () => {
  const week = weekOf(() => DAY_BLOCKED);
  const app = await openLeo({
    scene: [],
    arrange: (world) => orders.deviceGetsRule(world, { name: leo, week }),
  });
  await app.tap("Schedule a Pause");
  const everyDay = "All Day Everyday";
  expect(app.texts(".range")).toEqual([everyDay]);
  for (const isOff of [true, false]) {
    await app.toggle("SCHEDULED PAUSES");
    // The first round switches off and waits until nothing is blocked, the second waits for the
    // block to return.
    await app.until(() => isBlocked(app) !== isOff);
    await app.wait(3);
    expect(app.texts(".range")).toEqual([everyDay]);
  }
  await app.tap("All Day");
  await save(app, "Delete this Schedule");
  expect([isBlocked(app), app.texts(".range")]).toEqual([false, []]);
});

describe("the editor", () => {
  it("moves the end behind a later start, and offers Save only for a change with a day", async () => {
    const app = await openList();
    await app.tap("Add internet schedule");
    expect(app.texts(".times .value, .day[aria-pressed=true]")).toEqual(["F", "1:00 am", "11:00 pm"]);
    await pick(app, "Pause at:", "11:30 pm");
    // The old end, 11:00 pm, now lies before the start, so it moves to half an hour after it,
    // which is midnight.
    expect(app.texts(".times .value")).toEqual(["11:30 pm", "12:00 am Next day"]);
    // Friday was the only day chosen, and a range without a day cannot be saved.
    await app.tap("Fri");
    expect(app.all(".save:disabled")).toHaveLength(1);
    await app.back();

    await app.tap(/8:00 pm/);
    // An existing range has a day, but nothing about it has changed yet.
    expect(app.all(".save:disabled")).toHaveLength(1);
    await app.tap("Thurs");
    await save(app);
    expect(app.texts(".range")).toEqual(["8:00 pm – 6:00 am Next Day Sun, Mon, Tues, Wed SAVED"]);
    // The Thursday night ran on until 6:00 am on Friday, so dropping Thursday has to clear
    // Friday's morning as well.
    expect(weekOn(app)?.friday).toBe(DAY_UNBLOCKED);
  });

  // Whichever time is set first is combined with the other end of the suggested night for a while.
  // Both orders must still arrive at the same range within one day.
  it.each([
    ["8:00 am", "3:00 pm"],
    ["3:00 pm", "8:00 am"],
  ])("turns the suggested night into school hours, whoever sets %s first", async (...times) => {
    const week = defaultSchedule;
    const app = await openLeo({
      scene: [],
      arrange: (world) => orders.deviceGetsRule(world, { name: leo, week }),
    });
    await app.tap("Schedule a Pause");
    for (const time of times) {
      await app.tap(time === "8:00 am" ? "Pause at:" : "Resume at:");
      // One matching entry means that the wheel does not offer the time twice, and that the
      // pattern below can hit only one.
      expect(app.texts(".wheelEntry").filter((entry) => entry.startsWith(time))).toHaveLength(1);
      await app.tap(new RegExp(`^${time}`));
      await app.tap("Done");
    }
    expect(app.texts(".times .value")).toEqual(["8:00 am", "3:00 pm"]);
  });

  it("keeps a stored pause of more than a day when its end is only looked at", async () => {
    // Monday changes after 16 half hours, at 8:00 am, and Tuesday after 40, at 8:00 pm. The pause
    // between them lasts 32 + 40 = 72 half hours, or 36 hours.
    const [start, end] = ["1".repeat(16).padEnd(48, "0"), "0".repeat(40).padEnd(48, "1")];
    const week = { ...defaultSchedule, monday: start, tuesday: end };
    const app = await openLeo({
      scene: [],
      arrange: (world) => orders.deviceGetsRule(world, { name: leo, week }),
    });
    await app.tap("Schedule a Pause");
    await app.tap(/8:00 am/);
    await app.tap("Resume at:");
    // Confirms the wheel without picking an entry, which must not shorten the range to one that
    // fits within a day.
    await app.tap("Done");
    expect(app.texts(".times .value")).toEqual(["8:00 am", "8:00 pm Next day"]);
  });

  it("stands still while the first range is on its way", async () => {
    const app = await openList();
    await app.tap("Add internet schedule");
    // The suggested Friday range starts at 1:00 am and would touch the Thursday night, which ends
    // at 6:00 am. Saturday is free, so no conflict screen gets in the way.
    await app.tap("Fri");
    await app.tap("Sat");
    app.world.staging.add(setRules, { delay: 3000 });
    await app.tap("Save");
    await app.wait(1);
    // The save is still delayed here. The editor must not yet offer earlier schedules as if the
    // new range were already stored.
    expect(app.texts(".sectionTitle, .previous")).toEqual(["On these days"]);
    await app.until("SAVED");
  });

  it("deletes the range as it is stored, whatever was changed", async () => {
    const app = await openList();
    await app.tap(/8:00 pm/);
    // Leaves an unsaved change in the editor. Deleting must go by the stored range; going by the
    // changed one would leave the Thursday night behind.
    await app.tap("Thurs");
    await save(app, "Delete this Schedule");
    // No range is left to list, so the app returns to the device's screen.
    expect(app.path).toBe("vantrel_parental_controls/deviceHandle");
    expect(rulesOf(app)).toEqual([]);
  });

  it("keeps the user's range through a failed save and a visit to the time zones", async () => {
    const app = await openList();
    await app.tap("Add internet schedule");
    // From 5:00 pm the Friday range is clear of the Thursday night, so the save reaches the router
    // and meets the staged failure.
    await pick(app, "Pause at:", "5:00 pm");
    app.world.staging.add(setRules, { result: "_ErrorUnexpected" });
    await app.tap("Save");
    await app.until(notSaved);
    await app.tap("Close");
    await app.tap("Edit");
    await app.sees("Time Zone");
    await app.back();
    // The staged failure was used up by the first attempt. This one saves the range without its
    // being entered again.
    await save(app);
    expect(app.texts(".range")).toEqual([nightsRow, "5:00 pm – 11:00 pm Fri SAVED"]);
    expect(isBlocked(app)).toBe(true);
  });

  it("changes only the week that is set aside while the internet is paused", async () => {
    const app = await openLeo();
    await save(app, "Pause Internet Access");
    await app.tap("Schedule a Pause");
    await app.tap(/8:00 pm/);
    await app.tap("Thurs");
    await save(app);
    // The edit must not lift the pause: the week in effect stays blocked, and the new one comes
    // into force on resuming.
    expect(isBlocked(app)).toBe(true);
    await app.back();
    await save(app, "Resume Schedule");
    expect(weekOn(app)).toMatchObject({ monday: schoolNights.monday, friday: DAY_UNBLOCKED });
  });
});

it("a schedule that could not be deleted during a pause stays in the list", async () => {
  const app = await openLeo();
  await save(app, "Pause Internet Access");
  await app.tap("Schedule a Pause");
  await app.tap(/8:00 pm/);
  // During a pause the user's week is kept with the device's properties, so this is the request
  // that has to fail.
  app.world.staging.add("/devicelist/SetDeviceProperties", { result: "_ErrorUnexpected" });
  await app.tap("Delete this Schedule");
  await app.until(notSaved);
  await app.tap("Close");
  await app.back();
  expect(app.texts(".range")).toEqual([nightsRow]);
});

it("a template that touches the week is merged only after the conflict screen, and outlives a step back", async () => {
  const app = await openList();
  await app.tap("Add internet schedule");
  await app.tap("Save");
  // The suggested Friday range, from 1:00 am, overlaps the Thursday night. Stepping back from the
  // conflict saves nothing.
  await app.sees("Schedule Conflict");
  await app.back();
  await app.tap("Select from previous schedules");
  await app.toggle(/1:00 am/);
  await app.tap("Save");
  await app.back();
  // The chosen template is still ticked after the step back, while the router's week is untouched.
  expect(await app.isOn(/1:00 am/)).toBe(true);
  expect(weekOn(app)).toEqual(schoolNights);

  await app.tap("Save");
  await app.sees("Schedule Conflict");
  await save(app);
  expect(app.path).toBe(list);
  // Thursday 8:00 pm to Friday 6:00 am and Friday 1:00 am to 11:00 pm become one range, which
  // belongs to the day it starts on.
  expect(app.texts(".range").at(-1)).toBe("8:00 pm – 11:00 pm Next Day Thurs SAVED");
  // Two steps back reach the widget's first screen, so neither the editor nor the conflict screen
  // is left in the history.
  await app.back();
  await app.back();
  expect(app.path).toBe("vantrel_parental_controls");
});

it("schedules that are switched off keep their rows and come back, also after a pause", async () => {
  const app = await openList();
  await app.toggle("SCHEDULED PAUSES");
  await app.wait(3);
  // Switching off may remove the rule or leave it with an open week; both count as nothing
  // blocked.
  expect(weekOn(app) ?? defaultSchedule).toEqual(defaultSchedule);
  expect(app.texts(".range")).toEqual([nightsRow]);
  await app.back();
  await save(app, "Pause Internet Access");
  await save(app, "Resume Internet Access");
  // Resuming ends the pause only. It must not bring back schedules that were switched off before
  // it.
  expect(app.texts(".schedulePause .value")).toEqual(["Off"]);

  await app.tap("Schedule a Pause");
  await app.toggle("SCHEDULED PAUSES");
  await app.wait(3);
  expect(weekOn(app)).toEqual(schoolNights);
  // Once the week is in effect again, the copy kept with the device is gone.
  expect(propertiesOf(app)).not.toHaveProperty("actualWanSchedule");
});

it("a router in another zone asks first, and a zone picked there leads on to the editor", async () => {
  const app = await openLeo({
    arrange(world) {
      orders.deviceGetsRule(world, { name: leo, week: defaultSchedule });
      world.router.settings.clock = { timeZoneID: "PST8", autoAdjustForDST: true };
    },
  });
  await app.tap("Schedule a Pause");
  await save(app, "Pick a different time");
  await app.back();
  // Leaving the time zones without a choice leads back to the question, not past it.
  await app.until("Time Zone Conflict");
  await save(app, "Pick a different time");
  await app.tap(/Japan/);
  await app.tap("Save");
  // Leaves out the last digit of the minutes, so the time that the test takes does not matter.
  await app.until("Router time: 03:3");
  await save(app);
  expect(weekOn(app)).toEqual(schoolNights);
});

it("on a journey the router's zone is no question, since the phone's is not the home's", async () => {
  const app = await openLeo({
    signedIn: "cloud",
    arrange(world) {
      orders.deviceGetsRule(world, { name: leo, week: defaultSchedule });
      world.router.settings.clock = { timeZoneID: "PST8", autoAdjustForDST: true };
      // Away from home the phone's own zone says nothing about the router's, so the differing zone
      // set above must raise no question.
      orders.phoneLeavesWifi(world);
    },
  });
  await app.tap("Schedule a Pause");
  await app.until("Router time: ");
  await app.seesNo("Time Zone Conflict");
});

describe("schedules that were switched off can be switched on again", () => {
  async function flip(app: App) {
    await app.toggle("SCHEDULED PAUSES");
    await app.wait(3);
  }

  it("when the router's list of rules is full", async () => {
    const app = await openList();
    // The limit is already reached by this device's own rule, so switching on again must work
    // without room for another.
    app.world.router.settings.parentalControl.maxRules = 1;
    // A rule whose range was saved on this phone stays in the list while it blocks nothing.
    await app.tap(/8:00 pm/);
    await app.tap("Thurs");
    await save(app);
    // The edited week is the one to come back, not the school nights that the test started with.
    const week = weekOn(app);
    await flip(app);
    expect(weekOn(app)).toEqual(defaultSchedule);
    await flip(app);
    expect(weekOn(app)).toEqual(week);
  });

  it("when the save could neither be noted nor taken back", async () => {
    const app = await openList();
    // The rule change itself gets through, but keeping the week with the device fails, and so does
    // the second rule request, which would undo the change.
    app.world.staging.add("/devicelist/SetDeviceProperties", { result: "_ErrorUnexpected" });
    app.world.staging.add(setRules, { delay: 1 });
    app.world.staging.add(setRules, { result: "_ErrorUnexpected" });
    await flip(app);
    await app.tap("Close");
    // The router has lost the week at this point, so only what the phone still knows can restore
    // it.
    expect(rulesOf(app)).toEqual([]);
    // The device's screen completes the record, so that other phones find the week too.
    await app.back();
    await app.until(() => propertiesOf(app)["actualWanSchedule"]);
    await app.wait(1);
    await app.tap("Schedule a Pause");
    await flip(app);
    expect(weekOn(app)).toEqual(schoolNights);
  });
});
