/*
 * Runs the app against a simulated router and checks the screen of one device, Leo's tablet. Most
 * cases arrange a rule, tap as a user would, and compare three things: the texts shown, the rule's
 * week on the router, and the device properties in which a pause notes the week it has set aside.
 * Staged answers make single requests fail, hang or lose their reply, so that the steps of a pause
 * can be interrupted one by one.
 */
import { describe, expect, it } from "vitest";
import { schoolNights } from "../../../../simulator/features/parentalControls";
import { orders } from "../../../../simulator/orders";
import type { Staged } from "../../../../simulator/staging";
import type { World } from "../../../../simulator/world";
import type { StartOptions } from "../../../../testing/arrange";
import {
  isBlocked,
  leo,
  notSaved,
  openLeo,
  propertiesOf,
  rulesOf,
  setRules,
} from "../../../../testing/parentalControls";
import { type App, startApp } from "../../../../testing/startApp";
import { DAY_BLOCKED, defaultSchedule, weekOf } from "../../../corvex-lib/corvex-util/week";
import { getBlockedDaysEncoded } from "../../../shared/parentalControls/keptWeek";

const setProperties = "/devicelist/SetDeviceProperties";
const always = weekOf(() => DAY_BLOCKED);
/**
 * The school nights in the encoded form that the actualWanSchedule property holds while a pause
 * lasts.
 */
const keptNights = getBlockedDaysEncoded(schoolNights) as string;
/**
 * Start options that give Leo a rule before the app opens. The fields of the argument come last
 * and so win over the default name.
 */
const ruled = (rule: object) => ({
  arrange: (world: World) => orders.deviceGetsRule(world, { name: leo, ...rule }),
});

/**
 * The wait gives the requests that a tap sets off time to end, so that the router can be examined
 * afterwards.
 */
async function tapAndWait(app: App, name: string, seconds = 3) {
  await app.tap(name);
  await app.wait(seconds);
}

describe("a pause", () => {
  it.each<[string, StartOptions]>([
    ["at home", {}],
    ["with the content filter", { scene: ["everyService", "bedtime"] }],
    ["from away", { signedIn: "cloud", away: true }],
    ["on an iPhone", { platform: "iPhone" }],
  ])("sets the schedule aside, and resuming brings it back %s", async (_, options) => {
    const app = await openLeo(options);
    await tapAndWait(app, "Pause Internet Access");
    expect(isBlocked(app)).toBe(true);
    expect(propertiesOf(app)).toMatchObject({ blockAllManually: "true", actualWanSchedule: keptNights });
    // The badge still counts the one schedule that is set aside, although the rule's week is now
    // blocked throughout.
    expect(app.texts(".statusLine, .schedulePause .value")).toEqual(["Internet paused", "1"]);

    await tapAndWait(app, "Resume Schedule");
    expect(isBlocked(app)).toBe(false);
    // The exact comparison shows that the kept week is gone after a resume, while the flag stays
    // behind as "false".
    expect(propertiesOf(app)).toEqual({ showInPCList: "true", blockAllManually: "false" });
    await app.sees("Internet pauses on Sun 8:00 pm");
    expect(app.errors).toEqual([]);
  });

  // Both orders reach the router after the app has read its settings. A pause built on the rules
  // read earlier would drop the console's rule and later bring back Leo's old week without the
  // blocked Saturday.
  it("keeps what another phone has set meanwhile", async () => {
    const app = await openLeo();
    const week = { ...schoolNights, saturday: DAY_BLOCKED };
    orders.deviceGetsRule(app.world, { name: "Game console" });
    orders.deviceGetsRule(app.world, { name: leo, week });
    await tapAndWait(app, "Pause Internet Access");
    await tapAndWait(app, "Resume Schedule");
    expect(rulesOf(app).map(({ wanSchedule }) => wanSchedule)).toEqual([schoolNights, week]);
  });

  // This app has never seen the week before the pause, so it must take it from the device's
  // properties on the router.
  it("by another phone is shown and resumed by one with an empty store", async () => {
    const app = await openLeo(
      ruled({ week: always, properties: { blockAllManually: "true", actualWanSchedule: keptNights } }),
    );
    await tapAndWait(app, "Resume Schedule");
    expect(rulesOf(app)[0]?.wanSchedule).toEqual(schoolNights);
  });

  it.each(["Android", "iPhone"] as const)("survives on %s when the device is cleared", async (platform) => {
    const properties = { blockAllManually: "true", actualWanSchedule: keptNights };
    const app = await openLeo({
      platform,
      arrange(world) {
        // It comes back by one of two addresses.
        orders.deviceJoins(world, { name: leo, wired: true });
        orders.deviceGetsRule(world, { name: leo, week: always, properties });
      },
    });
    // Only an offline device can be cleared, so the tablet leaves first, and the list gets up to
    // 130 seconds to notice it.
    orders.deviceLeaves(app.world, { name: leo });
    await app.open("vantrel_devicelist");
    await app.until("Offline Devices", 130);
    await app.open("vantrel_devicelist/offline");
    await app.until(leo);
    await app.tap("Edit");
    await app.tap("Clear All");
    await app.tap("Clear All");
    await app.until("No device is offline.");
    await app.restart();
    orders.deviceJoins(app.world, { name: leo });
    // The properties went with the device and the rule's week is blocked throughout, so the router
    // no longer tells what the school nights were. The resume below depends on what the app itself
    // has stored.
    expect(propertiesOf(app)).toEqual({});

    await app.open("vantrel_parental_controls");
    await app.until(leo);
    await app.tap(/Leo's tablet/);
    await app.until("Internet paused");
    await tapAndWait(app, "Resume Schedule");
    expect(rulesOf(app)[0]?.wanSchedule).toEqual(schoolNights);
  });

  // The flag claims a pause, but the rule's week still has open hours. The week decides: the
  // schedule is shown as running, and the next pause replaces the left-over value with the real
  // week.
  it("is not misled by a flag and a week that are left over", async () => {
    const app = await openLeo(
      ruled({ properties: { blockAllManually: "true", actualWanSchedule: `f${"/".repeat(55)}` } }),
    );
    await app.sees("Internet pauses on Sun 8:00 pm");
    await tapAndWait(app, "Pause Internet Access");
    expect(isBlocked(app)).toBe(true);
    expect(propertiesOf(app)["actualWanSchedule"]).toBe(keptNights);
  });

  // A pause takes two writes, the rule and then the properties. In the first two cases the rule
  // itself fails; in the last two it has been changed already and must be taken back. In the last
  // one the flag has even reached the router before the repeated request is refused, so it must be
  // cleared as well.
  it.each<[string, string, ...Staged[]]>([
    ["the rule is refused", setRules, { result: "_ErrorUnexpected" }],
    ["the request is lost", setRules, { cut: "request", times: "always" }],
    ["the flag is refused", setProperties, { result: "_ErrorUnexpected" }],
    ["the flag arrives unnoticed", setProperties, { cut: "answer" }, { result: "_ErrorUnexpected" }],
  ])("leaves everything as it was when %s", async (_, action, ...staged) => {
    const app = await openLeo();
    // Staged answers for one action are used in the order in which they are added.
    for (const answer of staged) app.world.staging.add(action, answer);
    await app.tap("Pause Internet Access");
    await app.until(notSaved);
    await app.tap("Close");
    expect(rulesOf(app)[0]?.wanSchedule).toEqual(schoolNights);
    expect(propertiesOf(app)["blockAllManually"]).not.toBe("true");
    expect(app.texts(".statusLine, .blockAll")).toEqual([
      "Internet pauses on Sun 8:00 pm",
      "Pause Internet Access",
    ]);
    // A pause that was fully taken back must leave no mark of an unfinished one in the store, or a
    // later start could act on it.
    expect(localStorage.getItem("db.pcSchedules")).not.toContain("isUnfinished");
  });

  // The router carries out each write of the rule but its reply never arrives. The pause has to go
  // on to its second step all the same, which the noted week proves, and must not report a
  // failure.
  it("whose answer is lost is completed", async () => {
    const app = await openLeo();
    app.world.staging.add(setRules, { cut: "answer", times: "always" });
    await app.tap("Pause Internet Access");
    await app.until(() => propertiesOf(app)["actualWanSchedule"] === keptNights);
    await app.seesNo(notSaved);
  });

  it("does not lose the week when the app is closed before it is noted", async () => {
    const app = await openLeo();
    // The second write gets no answer, so the app is closed between blocking the rule and knowing
    // that the week is noted.
    app.world.staging.add(setProperties, { silent: true });
    await tapAndWait(app, "Pause Internet Access");
    await app.restart();
    expect(isBlocked(app)).toBe(true);
    await app.open("vantrel_parental_controls");
    await app.tap(/Leo's tablet/);
    await app.until("Resume Schedule");
    await tapAndWait(app, "Resume Schedule");
    expect(rulesOf(app)[0]?.wanSchedule).toEqual(schoolNights);
  });

  it("that can neither be noted nor taken back does not lose the week", async () => {
    const app = await openLeo();
    app.world.staging.add(setProperties, { result: "_ErrorUnexpected" });
    // The first write of the rule is merely delayed and succeeds. The second, which should take
    // the pause back after the properties were refused, is refused too.
    app.world.staging.add(setRules, { delay: 1 });
    app.world.staging.add(setRules, { result: "_ErrorUnexpected" });
    await app.tap("Pause Internet Access");
    await app.until("Some of your changes have not been saved.");
    await app.tap("Close");
    // The device stays blocked here, so the screen must offer to resume and still know the week.
    expect(isBlocked(app)).toBe(true);
    await tapAndWait(app, "Resume Schedule");
    expect(rulesOf(app)[0]?.wanSchedule).toEqual(schoolNights);
  });

  it("works on a rule that another client has switched off", async () => {
    const app = await openLeo({
      arrange(world) {
        const properties = { blockAllManually: "true", actualWanSchedule: keptNights };
        orders.deviceGetsRule(world, { name: leo, week: always, properties });
        // A rule that is switched off blocks nothing, even with a fully blocked week. Pausing
        // therefore has to switch it on besides setting the week.
        for (const rule of world.router.settings.parentalControl.rules) rule.isEnabled = false;
      },
    });
    expect(isBlocked(app)).toBe(false);
    expect(app.texts(".statusLine")).toEqual(["Controls are off for this device"]);
    await tapAndWait(app, "Pause Internet Access");
    expect(isBlocked(app)).toBe(true);
    await tapAndWait(app, "Resume Schedule");
    expect(rulesOf(app)[0]?.wanSchedule).toEqual(schoolNights);
  });

  it("takes no second tap, and ends well after the screen is left", async () => {
    const app = await openLeo();
    // The long delay keeps the save under way while the buttons are examined and the screen is
    // left.
    app.world.staging.add(setRules, { delay: 5000 });
    await app.tap("Pause Internet Access");
    expect(app.all(".blockAll:disabled, .schedulePause:disabled")).toHaveLength(2);
    await app.back();
    // The list shows the pause only once it is known there, so this waits for a save whose own
    // screen has gone.
    await app.until(() => app.texts(".index .ruleLine")[0] === "Paused");
    expect(isBlocked(app)).toBe(true);
  });
});

// Each case starts two minutes before a change on the router's clock and looks again three minutes
// later, so the text must turn over without a tap.
describe("the status agrees with the router, whose zone is not the phone's", () => {
  // A day has 48 half hours, and "0" blocks one. Forty open ones make 20 hours, so the block
  // begins at 8:00 pm and lasts to midnight.
  const late = "1".repeat(40).padEnd(48, "0");
  // Twelve blocked half hours last from midnight to 6:00 am. Together with the evening before they
  // form one pause across two days.
  const early = "0".repeat(12).padEnd(48, "1");
  const nightly = { ...defaultSchedule, saturday: late, sunday: early };
  // Six blocked half hours end at 3:00 am. When the clocks go forward, 2:00 becomes 3:00, so the
  // pause ends two minutes after 1:58.
  const untilThree = { ...defaultSchedule, sunday: "0".repeat(6).padEnd(48, "1") };
  // Three blocked half hours end at 1:30 am. When the clocks go back, the hour from 1:00 comes
  // twice: at the first 1:58 the internet is on, and two minutes later it is 1:00 again and
  // blocked.
  const untilHalfPastOne = { ...defaultSchedule, sunday: "000".padEnd(48, "1") };

  it.each([
    [
      "as a pause begins",
      nightly,
      "2026-10-03T19:58-07:00",
      "Internet pauses at 8:00 pm",
      "Internet paused until 6:00 am",
    ],
    [
      "across Saturday night",
      nightly,
      "2026-10-03T23:58-07:00",
      "Internet paused until 6:00 am",
      "Internet paused until 6:00 am",
    ],
    [
      "at midnight",
      { ...defaultSchedule, saturday: late },
      "2026-10-03T23:58-07:00",
      "Internet paused until 12:00 am",
      "Internet pauses on Sat 8:00 pm",
    ],
    [
      "as a blocked day begins",
      { ...nightly, sunday: DAY_BLOCKED },
      "2026-10-03T23:58-07:00",
      "Internet paused until Mon 12:00 am",
      "Internet paused all day",
    ],
    [
      "when the clocks go forward",
      untilThree,
      "2027-03-14T01:58-08:00",
      "Internet paused until 3:00 am",
      "Internet pauses on Sun 12:00 am",
    ],
    [
      "when the clocks go back",
      untilHalfPastOne,
      "2026-11-01T01:58-07:00",
      "Internet pauses on Sun 12:00 am",
      "Internet paused until 1:30 am",
    ],
  ])("%s", async (_, week, moment, before, after) => {
    const app = await openLeo({
      arrange(world) {
        orders.deviceGetsRule(world, { name: leo, week });
        world.router.settings.clock = { timeZoneID: "PST8", autoAdjustForDST: true };
        // The router's clock is shifted by the distance from now to the wanted moment, while the
        // phone keeps its own time.
        world.router.clockError = Date.parse(moment) - Date.now();
      },
    });
    for (const expected of [before, after]) {
      expect(app.texts(".statusLine")).toEqual([expected]);
      // "Internet paused until" contains the word and "Internet pauses at" does not, so the
      // expected text also tells whether the router should be blocking.
      expect(isBlocked(app)).toBe(expected.includes("paused"));
      expect(app.all(".deviceHandle.paused").length > 0).toBe(isBlocked(app));
      await app.wait(180);
    }
  });
});

// The rule blocks the whole week, yet with the main switch off the screen must not turn grey. The
// switch is changed on the router alone, so the screen is left and opened again to read it.
it("says so while parental controls are off, and offers no categories without a content filter", async () => {
  const app = await openLeo(ruled({ week: always }));
  await app.seesNo("Block by Category");
  app.world.router.settings.parentalControl.isParentalControlEnabled = false;
  await app.back();
  await app.open("vantrel_parental_controls/deviceHandle");
  await app.sees("Parental controls are off");
  expect(app.all(".deviceHandle.paused")).toEqual([]);
  await app.tap("Block Specific Websites");
  await app.until("BLOCK SPECIFIC WEBSITES");
  await app.sees("Parental controls are off");
});

// Opening the screen is enough to repair such a rule. The button then shows no "Off" and no
// number, because an open week has no ranges to count.
it("schedules that are off without a week to come back to are switched on", async () => {
  const app = await openLeo(ruled({ week: defaultSchedule, properties: { disabledManually: "true" } }));
  expect(propertiesOf(app)["disabledManually"]).toBe("false");
  expect(app.texts(".schedulePause")).toEqual(["Schedule a Pause"]);
});

it("removing the last device clears its rule and record, and switches parental controls off", async () => {
  const app = await openLeo();
  // The pause comes first so that the device has a flag and a kept week, which the removal must
  // clear too.
  await tapAndWait(app, "Pause Internet Access");
  await app.tap("Remove from parental controls");
  await app.tap("Remove");
  await app.until("Manage your kids online.");
  expect(app.world.router.settings.parentalControl).toMatchObject({
    isParentalControlEnabled: false,
    rules: [],
  });
  expect(propertiesOf(app)).toEqual({});
});

it("on the Ardent line blocked sites can only be removed", async () => {
  const app = await openLeo({ scene: "ardentWithSites" });
  await app.sees("You have 2 blocked websites on this device.");
  await app.sees("Remove from Kinwell");
  await app.tap("Safe Browsing");
  await app.until(() => app.path === "vantrel_safe_browsing");
  await app.open("vantrel_parental_controls/deviceHandle");
  await tapAndWait(app, "Remove now");
  await app.seesNo("Block Specific Websites");
  // Removing the websites leaves the schedule of the same rule as it was.
  expect(rulesOf(app)).toMatchObject([{ blockedURLs: [], wanSchedule: schoolNights }]);
});

// The back step follows the path that the opening screen has handed over, not the default parent.
// The second visit repeats this with parental controls off.
it("is reached from the device's own screen, and leads back there", async () => {
  const app = await startApp({ signedIn: "local", screen: "vantrel_devicelist" });
  await app.tap(/Leo's tablet/);
  await app.tap(/^Parental Controls/);
  await tapAndWait(app, "Pause Internet Access");
  expect(isBlocked(app)).toBe(true);
  await app.back();
  expect(app.path).toBe("vantrel_devicelist/detail");
  await app.sees("Parental Controls On");
  app.world.router.settings.parentalControl.isParentalControlEnabled = false;
  await app.tap(/^Parental Controls/);
  await app.until("Parental controls are off");
  await app.back();
  await app.sees("Parental Controls Off");
});

it.each(["vantrel_parental_controls", "vantrel_homescreen"])(
  "leads back to %s when the router has forgotten the device",
  async (screen) => {
    const app = await openLeo({ screen });
    const { devices } = app.world.router;
    orders.deviceLeaves(app.world, { name: leo });
    // Leaving only makes the device offline; deleting it from the offline list is what makes the
    // router forget it.
    devices.deleteOffline([devices.find(leo)?.deviceID ?? ""]);
    await app.tap("Pause Internet Access");
    await app.until(() => app.path === screen);
    // The pause finds no device to act on, so the rule must be untouched when the user is sent
    // back.
    expect(rulesOf(app)[0]?.wanSchedule).toEqual(schoolNights);
  },
);
