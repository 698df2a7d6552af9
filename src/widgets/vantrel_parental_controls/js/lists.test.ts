/*
 * Runs the app against a simulated router and checks the parental-control lists: the main screen,
 * the picker, the tile on the dashboard and the status label. A test arranges the router's world
 * through orders or scenes, starts the app, taps through it by visible text and compares the
 * screen or the rules that the router holds. Changes made to the world after the start stand for
 * other phones, devices that join or a router that fails.
 */
import { describe, expect, it } from "vitest";
import { orders } from "../../../../simulator/orders";
import { scenes } from "../../../../simulator/scenes";
import type { World } from "../../../../simulator/world";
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

const main = { signedIn: "local", screen: "vantrel_parental_controls" } as const;

describe("the main screen", () => {
  it("shows what other phones have set, online and offline", async () => {
    const app = await startApp({
      ...main,
      arrange(world) {
        const week = weekOf(() => DAY_BLOCKED);
        orders.deviceRenames(world, { name: "Vacuum", to: "kid_phone" });
        // Manual blocking wins over the week: the same blocked week reads "Paused" here and
        // "Paused All Day" for the console.
        orders.deviceGetsRule(world, { name: leo, week, properties: { blockAllManually: "true" } });
        orders.deviceGetsRule(world, { name: "Game console", week, sites: ["a.example", "b.example"] });
        orders.deviceGetsRule(world, { name: "kid_phone" });
        orders.deviceGetsRule(world, {
          name: "Old phone",
          week: defaultSchedule,
          properties: { disabledManually: "true", showInPCList: "" },
        });
      },
    });
    await app.until("Schedule is Off");
    expect(app.texts(".index :is(.sectionTitle, .device .title, .ruleLine)")).toEqual([
      ...[
        "Online",
        "Game console",
        "Paused All Day",
        "Sites blocked: 2",
        "kid-phone",
        "Pauses on Sun 8:00 pm",
      ],
      ...[leo, "Paused", "Offline", "Old phone", "Schedule is Off"],
    ]);
    // The parental-control screens show the underscore as a hyphen, while the device list keeps
    // the name as it is stored.
    await app.tap(/kid-phone/);
    await app.until(() => app.path === "vantrel_parental_controls/deviceHandle");
    expect(app.texts(".deviceHandle h1")).toEqual(["kid-phone"]);
    await app.open("vantrel_devicelist");
    await app.sees("kid_phone");
  });

  it("takes nothing from the store at another home", async () => {
    const app = await openLeo();
    await app.tap("Schedule a Pause");
    await app.toggle("SCHEDULED PAUSES");
    // Waits until the switched-off week has been kept, since the store is rewritten right after.
    await app.until(() => app.stored().includes("actualWanSchedule"));
    const { router } = app.world;
    const store = localStorage.getItem("db.pcSchedules") ?? "";
    // Puts the kept schedule under another router's serial number. It must then not come back for
    // this one.
    localStorage.setItem("db.pcSchedules", store.replace(router.node.serialNumber, "another"));
    const properties = { blockAllManually: "true", disabledManually: "false", actualWanSchedule: "" };
    // The router now has a blocked week and no schedule to return to, so resuming must leave no
    // rule at all. A schedule taken from the other home's store would leave one.
    orders.deviceGetsRule(app.world, { name: leo, week: weekOf(() => DAY_BLOCKED), properties });
    await app.back();
    await app.tap("Resume Internet Access");
    await app.until(() => rulesOf(app).length === 0);
  });

  it("has a switch that keeps other phones' rules, and goes back after a failure", async () => {
    const app = await startApp({ ...main, scene: ["bedtime", "parentalControlFails"] });
    await app.toggle("Parental Controls");
    await app.until(notSaved);
    expect(await app.isOn("Parental Controls")).toBe(true);

    // Another phone adds a rule between the two tries. The save that succeeds must keep it beside
    // the one from the scene, which makes two.
    orders.deviceGetsRule(app.world, { name: "Game console" });
    await app.toggle("Parental Controls");
    await app.until(() => !app.world.router.settings.parentalControl.isParentalControlEnabled);
    await app.seesNo(notSaved);
    expect(rulesOf(app)).toHaveLength(2);
  });

  it("adds no device beyond the router's limit", async () => {
    const arrange = (world: World) => {
      const { parentalControl } = world.router.settings;
      orders.deviceGetsRule(world, { name: "Game console" });
      // Takes the rule away again but leaves the device in the list, so the one rule of the scene
      // fills the limit of 1.
      parentalControl.rules.pop();
      parentalControl.maxRules = 1;
    };
    const app = await startApp({ ...main, scene: "bedtime", arrange });
    await app.until("Maximum number of devices added");
    expect(app.all(".addDevice:disabled")).toHaveLength(1);
    // In the list without a rule, since there was room for it.
    await app.tap("Game console");
    await app.until("Maximum number of devices added");
    // The device opens although there is no room, but the three ways to give it a rule are
    // disabled.
    expect(app.texts(".deviceHandle :disabled > button, .deviceHandle :disabled .row")).toEqual([
      "Pause Internet Access",
      "Schedule a Pause",
      "Block Specific Websites",
    ]);
  });

  it.each([
    [main.screen, "Add a device", "Game console"],
    ["vantrel_devicelist", "Game console", /^Parental Controls/],
  ])("gives the room of a device that was cleared to a new one (%s)", async (screen, ...taps) => {
    const arrange = ({ router }: World) => {
      const { parentalControl } = router.settings;
      parentalControl.maxRules = 2;
      const [rule] = parentalControl.rules;
      // Copies the first rule to an address that no device has. Both of the two places are then
      // taken, and the new device must get the one that the copy holds: two rules remain, and the
      // tablet is still listed.
      if (rule) parentalControl.rules.unshift({ ...rule, macAddresses: ["02:5E:A1:00:00:EE"] });
    };
    const app = await startApp({ ...main, screen, scene: "bedtime", arrange });
    for (const name of taps) await app.tap(name);
    await app.tap("Pause Internet Access");
    await app.until(() => isBlocked(app, "Game console"));
    expect(rulesOf(app)).toHaveLength(2);
    await app.open(main.screen);
    await app.sees(leo);
  });

  it.each([
    [main.screen, "Control a Device", "Game console"],
    ["vantrel_devicelist", "Game console", /^Parental Controls/],
  ])("is switched on by the first device, beside the rule of a cleared one (%s)", async (screen, ...taps) => {
    const arrange = (world: World) => {
      orders.deviceGetsRule(world, { name: "Old phone" });
      // Removes the device from the router's list but not its rule. The page must count it as no
      // device, and so offer the introduction's button.
      world.router.devices.deleteOffline();
      world.router.settings.parentalControl.isParentalControlEnabled = false;
    };
    const app = await startApp({ ...main, screen, arrange });
    for (const name of taps) await app.tap(name);
    await app.tap("Pause Internet Access");
    await app.until(() => isBlocked(app, "Game console"));
  });

  it("keeps a cleared device paused for its return, also when the last one in the list is removed", async () => {
    const arrange = (world: World) => {
      orders.deviceGetsRule(world, { name: "Old phone", week: weekOf(() => DAY_BLOCKED) });
      world.router.devices.deleteOffline();
      orders.deviceGetsRule(world, { name: leo });
    };
    const app = await startApp({ ...main, arrange });
    for (const name of [/Leo's tablet/, "Remove from parental controls", "Remove"]) await app.tap(name);
    // Two rules become one: the tablet's goes, and that of the absent device stays.
    await app.until(() => rulesOf(app).length === 1);
    // Checked right after joining, so the kept rule itself must block the device, with no time for
    // a new save.
    orders.deviceJoins(app.world, { name: "Old phone" });
    expect(isBlocked(app, "Old phone")).toBe(true);
  });

  it("says when the device list does not answer, and keeps the devices that it knows", async () => {
    const app = await startApp({ signedIn: "local", scene: "bedtime" });
    // Set after the start, so the app already knows the devices and the failed read finds a state
    // to show below the banner.
    scenes.devicesNeverAnswer(app.world, "always");
    await app.open(main.screen);
    await app.until(() => app.texts(".index .failMsg").includes("These settings could not be loaded."));
    expect(app.texts(".index .device .title")).toEqual([leo]);
  });

  it("shows the introduction when the router lists no devices", async () => {
    const arrange = (world: World) => scenes.noDevices(world, "always");
    const app = await startApp({ signedIn: "local", arrange, atOnce: true });
    await app.until("Dashboard");
    await app.wait(2);
    // The empty answer must count as known; judged by the collection's length alone, the list
    // would still seem unread.
    await app.open(main.screen);
    await app.until("Manage your kids online.");
  });

  // Matches have to be exact: the second text begins like a preset's name, yet gets no badge, and
  // none of it reaches a class name.
  it.each([
    ["Pre-Teen", ["presetBadge preTeen"]],
    ["child onclick", []],
  ])("gives a rule described as %s the badges %j", async (description, badges) => {
    const arrange = ({ router }: World) => {
      Object.assign(router.settings.networkSecurity.engineConfigs.profiles.deviceSpecificProfiles[0] ?? {}, {
        description,
      });
    };
    const app = await startApp({ ...main, scene: ["contentFilter", "bedtime"], arrange });
    await app.until(leo);
    expect(app.all(".index .presetBadge").map(({ className }) => className)).toEqual(badges);
  });

  it("does not say so when only the read of an earlier visit has failed", async () => {
    const app = await startApp({ signedIn: "local", scene: "bedtime" });
    const action = "/parentalcontrol/GetParentalControlSettings";
    // The read of the first visit fails after 8 seconds, when the second visit is already on the
    // screen.
    app.world.staging.add(action, { delay: 8000, result: "_ErrorUnexpected" });
    await app.open(main.screen);
    await app.back();
    await app.open(main.screen);
    await app.wait(10);
    // Without a second request the empty list of messages would prove nothing about the later
    // visit.
    expect(app.world.log.count(action)).toBeGreaterThan(1);
    expect(app.texts(".index .failMsg")).toEqual([]);
  });

  it("says when the router's clock cannot be read, and tries again", async () => {
    const app = await startApp({ signedIn: "local" });
    app.world.staging.add("/locale/GetLocalTime", { result: "_ErrorUnexpected" });
    await app.open(main.screen);
    await app.until("These settings could not be loaded.");
    await app.tap("Try again");
    await app.until("Manage your kids online.");
  });
});

it("tells devices of one name apart by their addresses, on each list", async () => {
  const name = "iPad";
  const arrange = (world: World) => {
    // Two of the three tablets get a rule. The third has none, so it is the one to look for in the
    // picker.
    for (const _ of [1, 2]) orders.deviceGetsRule(world, { name: addPad(world) });
    addPad(world);
  };
  const addPad = ({ router }: World) => router.devices.add({ name, kind: "generic-tablet" }).deviceID;
  const app = await startApp({ signedIn: "local", arrange });
  const addresses = app.world.router.devices.entries
    .filter(({ friendlyName }) => friendlyName === name)
    .map(({ connections }) => connections[0]?.ipAddress ?? "");
  const [first = "", second = "", third = ""] = addresses;
  for (const address of [first, second]) await app.sees(address);
  await app.open(main.screen);
  for (const address of [first, second]) await app.sees(address);
  await app.tap("Add a device");
  await app.sees(third);
  // A name that occurs once carries no address; the lookahead fails the test if one follows.
  await app.sees(/^Vacuum(?!.*192)/);
});

it("the picker keeps a device's interfaces together, and the first device switches parental controls on", async () => {
  const app = await startApp({ ...main, scene: "manyInterfaces" });
  const laptops = () =>
    app
      .all<HTMLButtonElement>(".deviceList .device")
      .filter((row) => row.textContent?.includes("Maya's laptop"));
  await app.tap("Control a Device");
  await app.tap("These devices might be the same");
  await app.sees("If you apply parental controls to one");
  await app.tap("OK");
  laptops()[0]?.click();
  await app.until("Pause Internet Access");
  // Picking a device is enough to put it in the list and turn the switch on, before any pause is
  // chosen.
  expect(propertiesOf(app, "Maya's laptop")).toEqual({ showInPCList: "true" });
  expect(app.world.router.settings.parentalControl.isParentalControlEnabled).toBe(true);

  await app.back();
  await app.tap("Add a device");
  // The interface that was picked is disabled, while its twin can still be added.
  expect(laptops().map(({ disabled }) => disabled)).toEqual([true, false]);
});

it("the picker leads to the article about parental controls", async () => {
  const app = await startApp({ ...main, screen: "vantrel_parental_controls/deviceList" });
  await app.tap("Learn more about Parental Controls");
  expect(app.world.phone.browser).toMatch(/^https:\/\/[^/]+\/support-article\?articleNum=49513$/);
});

it("a picked device opens, also when the router refuses to keep it in the list", async () => {
  const arrange = (world: World) =>
    orders.answer(world, {
      action: "/devicelist/SetDeviceProperties",
      result: "_ErrorUnexpected",
      times: "always",
    });
  const app = await startApp({ ...main, arrange });
  await app.tap("Control a Device");
  await app.tap("Game console");
  // Opening the device does not depend on the refused save, and no dialog tells of it.
  await app.sees("Pause Internet Access");
  expect(app.all("dialog")).toEqual([]);
});

describe("the tile", () => {
  it("folds all but five devices", async () => {
    const app = await startApp({ signedIn: "local", scene: "fiftyControlled" });
    await app.until("Pauses on Sun 8:00 pm");
    expect(app.all(".tile .device")).toHaveLength(5);
    await app.tap("45 more");
    expect(app.all(".tile .device")).toHaveLength(50);
    await app.tap("show fewer devices");
    expect(app.all(".tile .device")).toHaveLength(5);
  });

  it("sends one save for two taps on its switch, and tells of a failure", async () => {
    const app = await startApp({ signedIn: "local", scene: "bedtime" });
    // The delay keeps the first save open while the second tap comes, which must then send
    // nothing.
    app.world.staging.add(setRules, { delay: 5000, result: "_ErrorUnexpected" });
    await app.toggle("Parental Controls");
    // The tile takes on the new state before the router has answered, and gives it up again once
    // the save has failed.
    await app.seesNo(leo);
    await app.toggle("Parental Controls");
    await app.until(notSaved);
    await app.sees(leo);
    expect(app.asked().filter((action) => action === setRules)).toHaveLength(1);
  });

  it.each([
    [1, "once its switch is saved", false],
    [30, "after five seconds all the same", true],
  ])("while the router takes %i s to answer, the app closes %s", async (answer, _, isOn) => {
    const app = await startApp({ signedIn: "local", scene: "bedtime" });
    await app.until(leo);
    // A save that needs 1 second is done before the app closes, so the switch ends up off. One of
    // 30 seconds is not waited for, and the router still has it on.
    orders.routerTakes(app.world, { answer });
    await app.toggle("Parental Controls");
    let isClosed = false;
    app.world.phone.events.once("closed", () => {
      isClosed = true;
    });
    await app.back();
    await app.until(() => isClosed, 6);
    expect(app.world.router.settings.parentalControl.isParentalControlEnabled).toBe(isOn);
  });
});

it.each(["vantrel_homescreen", "vantrel_parental_controls"])(
  "%s reads the router's clock after a short absence too",
  async (screen) => {
    const app = await startApp({ signedIn: "local", scene: "bedtime", screen });
    await app.until("Pauses on Sun 8:00 pm");
    orders.phonePauses(app.world);
    await app.wait(20);
    // Moves the router's clock by 51 hours, from before the pause on Sunday into one that lasts
    // until 6:00 am. The clock jumps while the phone is paused, so the old reading cannot give the
    // new text.
    app.world.router.clockError += 51 * 3_600_000;
    orders.phoneResumes(app.world);
    await app.until("Paused until 6:00 am", 10);
    expect(isBlocked(app)).toBe(true);
  },
);

describe.each(["vantrel_homescreen", "vantrel_parental_controls"])("on %s a paused device", (screen) => {
  const pause = (world: World) =>
    orders.deviceGetsRule(world, { name: leo, week: weekOf(() => DAY_BLOCKED) });
  const writes = (app: App) => app.asked().filter((action) => action === setRules);

  it("stays paused by another address, for which a router that keeps one alone is asked once", async () => {
    const app = await startApp({ signedIn: "local", screen, arrange: pause });
    await app.until("Paused All Day");
    orders.deviceJoins(app.world, { name: leo, wired: true });
    // The rule does not hold the new address yet, so the device slips through until the app adds
    // it.
    expect(isBlocked(app)).toBe(false);
    await app.until(() => isBlocked(app), 130);
    // Drops the address just added, as a router that keeps one address per rule would. During the
    // long wait after it the count of saves must stay at one.
    for (const rule of rulesOf(app)) rule.macAddresses.pop();
    await app.wait(300);
    expect(writes(app)).toHaveLength(1);
  });

  it("stays paused after another one has got its address, and rules keep what another client gave them", async () => {
    const laptop = "Maya's laptop";
    const arrange = (world: World) => {
      orders.deviceGetsRule(world, { name: laptop, week: weekOf(() => DAY_BLOCKED) });
      pause(world);
      // The laptop's rule was given first, so it is rules[0]. The extra address stands for one
      // that another client wrote, and must survive the saves that add others.
      world.router.settings.parentalControl.rules[0]!.macAddresses.push("02:00:00:00:00:01");
    };
    const app = await startApp({ signedIn: "local", screen, arrange });
    await app.until("Paused All Day");
    for (const name of [leo, laptop]) {
      orders.deviceJoins(app.world, { name, wired: true });
      expect(isBlocked(app, name)).toBe(false);
      await app.until(() => isBlocked(app, name), 130);
    }
    expect(rulesOf(app)[0]!.macAddresses).toContain("02:00:00:00:00:01");
  });

  it("is no reason for a message when the router refuses its new address", async () => {
    const arrange = (world: World) => {
      pause(world);
      orders.deviceJoins(world, { name: leo, wired: true });
      orders.answer(world, { action: setRules, result: "_ErrorUnexpected", times: "always" });
    };
    const app = await startApp({ signedIn: "local", screen, arrange });
    // Long enough for further tries, if there were any: a refused address is asked for once and in
    // silence.
    await app.wait(300);
    expect(app.all(".failMsg, dialog.showing")).toEqual([]);
    expect(writes(app)).toHaveLength(1);
  });
});

it("the tile forgets the date of a router that has yet to ask for the time", async () => {
  const arrange = (world: World) => {
    // Until the router has asked for the time, its date is wrong and the tile shows a pause. Once
    // the date is right the text must change, so the early reading may not be kept.
    orders.routerTakes(world, { clock: 20 });
    orders.routerRestarts(world, { seconds: 0 });
  };
  const app = await startApp({ signedIn: "local", scene: "bedtime", arrange });
  await app.until("Paused until 6:00 am", 10);
  await app.until("Pauses on Sun 8:00 pm", 70);
});

it("a label tells what a switched-off schedule would do, and stays as it is without one", async () => {
  const app = await openLeo();
  const { setDisabledScheduleTypeData, statusText } = await import("./status");
  const { getRuleModel } = await import("../../../shared/parentalControls/rule");
  const { session } = await import("./session");
  // Looks the rule up on each call, since switching the schedule off below changes it.
  const rule = () => getRuleModel(session.device!);
  const label = Object.assign(document.createElement("span"), { textContent: "as it was" });
  const whileOn = statusText(rule(), "list");
  // The schedule is still on, so there is nothing to tell and the label keeps its text.
  setDisabledScheduleTypeData(label, rule(), "list");
  expect(label.textContent).toBe("as it was");

  await app.tap("Schedule a Pause");
  await app.toggle("SCHEDULED PAUSES");
  await app.wait(3);
  setDisabledScheduleTypeData(label, rule(), "list");
  expect([label.textContent, statusText(rule(), "list")]).toEqual([whileOn, "Schedule is Off"]);
  expect(whileOn).toMatch(/^Pauses on/);
});
