/*
 * Tests the parental control models against a simulated router: how rules are read, matched with
 * devices, merged on a save and turned into security profiles, and how a single rule and a website
 * are judged. Each test starts with `controls`, which signs in, sets `home` and then loads the
 * models. Several tests go on to put data straight into `home.settings()`, fetch it, change the
 * model and compare what the router holds after the save.
 */
import { describe, expect, it, vi } from "vitest";
import type { SceneName } from "../../../../simulator/scenes";
import { ended } from "../../../../testing/ended";
import { type SignedInModels, signedInModels } from "../../../../testing/signedInModels";
import { addBlockedRange } from "../../../corvex-lib/corvex-util/schedule";
import { DAY_BLOCKED, defaultSchedule, weekOf } from "../../../corvex-lib/corvex-util/week";
import type { RuleRecord } from "./rule";

let home: SignedInModels;

/**
 * Crosses midnight: it starts on Sunday at 22:00 and, through `endNextDay`, ends on Monday at
 * 06:00.
 */
const night = {
  startHour: 22,
  startMinutes: 0,
  endHour: 6,
  endMinutes: 0,
  endNextDay: true,
  days: ["sunday"],
} as const;
const nights = addBlockedRange(defaultSchedule, night);
const always = weekOf(() => DAY_BLOCKED);

const rule = (...macAddresses: string[]): RuleRecord => ({
  isEnabled: true,
  description: "default description",
  macAddresses,
  wanSchedule: nights,
  blockedURLs: [],
});

async function controls(scene?: SceneName) {
  home = await signedInModels(scene);
  // Loaded only after the sign-in, because the module's shared instances come into being on
  // import. An import at the top would run before `signedInModels`.
  const models = await import(".");
  models.parentalControlSettings.chooseActions();
  return models;
}

/**
 * Each argument is the address list of one device, so `devices(["B", "A"], ["E"])` gives two
 * devices, the first with two addresses.
 */
const devices = (...lists: string[][]) =>
  lists.map((knownMACAddresses) => ({ attributes: { knownMACAddresses } }));

describe("the rules", () => {
  it("stay when the device list is short or empty, and follow a device whose addresses are listed anew", async () => {
    const { parentalControlSettings, ruleCollection } = await controls();
    home.settings().parentalControl.rules = [rule("A", "B"), rule("C"), rule("D")];
    await ended(parentalControlSettings.fetch());

    // An empty list must not count as proof that the devices are gone, or all three rules would be
    // lost.
    parentalControlSettings.verifyRuleMatchDevices([]);
    expect(ruleCollection).toHaveLength(3);
    // The first device has both addresses of the first rule in another order, and the rule takes
    // over that order: its key turns from AB into BA. C and D match no device and stay all the
    // same.
    parentalControlSettings.verifyRuleMatchDevices(devices(["B", "A"], ["E"]));
    const keys = () => parentalControlSettings.get("rules").map(({ macAddresses }) => macAddresses.join(""));
    expect(keys()).toEqual(["BA", "C", "D"]);
    expect(ruleCollection.getRule(["B", "A"])).toBeDefined();
    expect(ruleCollection).toHaveLength(3);

    await ended(parentalControlSettings.save());
    expect(home.settings().parentalControl.rules.map(({ macAddresses }) => macAddresses)).toEqual([
      ["B", "A"],
      ["C"],
      ["D"],
    ]);
  });

  it("changed on a list from an earlier run leave alone what the router got since", async () => {
    const { parentalControlSettings } = await controls();
    home.settings().parentalControl.rules = [rule("A"), rule("B"), rule("C")];
    await ended(parentalControlSettings.fetch());
    // Without `keptAt` the cached answer counts as one from an earlier run, and `useCache` lets
    // the next fetch take it. Caching goes off again before the router's own rules change.
    delete home.vrex.cache.data["/parentalcontrol/GetParentalControlSettings"]?.keptAt;
    home.vrex.setOptions({ appCaching: "useCache" });
    await ended(parentalControlSettings.fetch());
    home.vrex.setOptions({ appCaching: false });
    // The router gains a rule that the model has not read.
    home.settings().parentalControl.rules = [rule("A"), rule("B"), rule("C"), rule("Other phone")];

    const changed = { ...rule("A"), wanSchedule: always };
    const draft = parentalControlSettings.draft();
    // Compared with the list that was read, this changes A, drops B, keeps C and adds New. The
    // save applies just these differences to the router's present list, so Other phone survives
    // and New comes after it.
    draft.set("rules", [changed, rule("C"), rule("New")]);
    await ended(draft.save());
    const { rules } = home.settings().parentalControl;
    expect(rules.map(({ macAddresses }) => macAddresses[0])).toEqual(["A", "C", "Other phone", "New"]);
    expect(rules[0]?.wanSchedule).toEqual(always);
  });

  it("with an empty day get it back at once, and the maker hears of each", async () => {
    const { parentalControlSettings, ruleCollection } = await controls();
    // Tuesday and Friday lie outside the blocked night. Once each empty day is a free one again,
    // the week must equal `nights`, both in the collection and in what would be written.
    const broken = { ...rule("A"), wanSchedule: { ...nights, tuesday: "", friday: "" } };
    parentalControlSettings.set("rules", [broken]);
    ruleCollection.setRules([broken]);
    expect(ruleCollection.at(0)?.get("wanSchedule")).toEqual(nights);
    expect((parentalControlSettings.toJSON() as { rules: RuleRecord[] }).rules[0]?.wanSchedule).toEqual(
      nights,
    );
    // Moves the fake timers on by a second, and lets pending promises run, before the reports are
    // counted.
    await vi.advanceTimersByTimeAsync(1000);
    const reports = home.reports.filter((report) => report.includes("PC - Empty day error"));
    expect(reports).toHaveLength(2);
    expect(reports[0]).toMatch(/"source":"GET","routerModel":"QX300 \(v1\)"/);
  });
});

describe("on a router with network security", () => {
  // The blocked site takes two entries in a profile, its name and the `*.` form, which a rule
  // shows as the single `example.com`.
  const profile = {
    description: "Teen",
    macAddresses: ["A"],
    urlWhiteBlackList: { blackList: ["example.com", "*.example.com"], whiteList: ["kind.example"] },
    urlBlockedCategoryIDs: [7],
  };

  it("the profiles are shown as rules, and come back as profiles", async () => {
    const { parentalControlSettings } = await controls("everyService");
    home.settings().networkSecurity.engineConfigs = { profiles: { deviceSpecificProfiles: [profile] } };
    await ended(parentalControlSettings.fetch());
    // The router holds 25, and the model shows half of that, rounded down. The end of the test
    // checks that the save leaves the 25 as it was.
    expect(parentalControlSettings.get("maxTotalAllowedURLs")).toBe(12);
    const [shown] = parentalControlSettings.get("rules");
    expect(shown).toMatchObject({
      wanSchedule: defaultSchedule,
      blockedURLs: ["example.com"],
      allowedURLs: ["kind.example"],
    });

    parentalControlSettings.set("isParentalControlEnabled", true);
    parentalControlSettings.set("rules", [shown!, rule("B")]);
    await ended(parentalControlSettings.save(["rules"]));
    const { engineConfigs, isParentalControlEnabled, maxTotalAllowedURLs } = home.settings().networkSecurity;
    const empty = { blackList: [], whiteList: [] };
    // The router had no `globalProfile`, and the save adds an empty one. The first profile was
    // shown with the free `defaultSchedule` but goes back without a schedule, while the rule for B
    // carries its nights in `internetBlockSchedule`.
    expect(engineConfigs.profiles).toEqual({
      globalProfile: { description: "", urlWhiteBlackList: empty, urlBlockedCategoryIDs: [] },
      deviceSpecificProfiles: [
        { ...profile, urlWhiteBlackList: { ...profile.urlWhiteBlackList, whiteList: [] } },
        {
          description: "default description",
          macAddresses: ["B"],
          internetBlockSchedule: nights,
          urlWhiteBlackList: empty,
          urlBlockedCategoryIDs: [],
        },
      ],
    });
    expect(isParentalControlEnabled).toBe(true);
    expect(maxTotalAllowedURLs).toBe(25);
  });

  it("nothing is written over profiles that it has not told", async () => {
    const { parentalControlSettings } = await controls("everyService");
    const { networkSecurity } = home.settings();
    networkSecurity.engineConfigs.profiles.deviceSpecificProfiles = [profile];
    // The staged answer lacks `engineConfigs` while the router still holds a profile, so the model
    // cannot know what a write would replace.
    const { engineConfigs: _untold, ...output } = networkSecurity;
    const staged = { result: "OK", output, times: "always" } as const;
    home.world.staging.add("/networksecurity/GetNetworkSecuritySettings", staged);
    await ended(parentalControlSettings.fetch());
    // The rest of the incomplete answer is still taken; only the save is refused.
    expect(parentalControlSettings.get("maxRules")).toBe(14);

    parentalControlSettings.set("rules", [rule("B")]);
    await expect(ended(parentalControlSettings.save())).rejects.toMatchObject({ kind: "refused" });
    expect(networkSecurity.engineConfigs.profiles.deviceSpecificProfiles).toEqual([profile]);
  });

  it("before its third version one switch stands for all", async () => {
    const { parentalControlSettings } = await controls("everyService");
    home.world.router.services.switch("/networksecurity/NetworkSecurity3", false);
    home.settings().networkSecurity.isNetworkSecurityEnabled = true;
    // The services have just changed, so the cache is emptied and the device info asked for again
    // before the settings are fetched.
    home.vrex.cache.clear();
    await ended(home.vrex.send("/core/GetDeviceInfo"));
    await ended(parentalControlSettings.fetch());
    // The value comes from `isNetworkSecurityEnabled`, set above, and the write below has that
    // switch alone, without `isParentalControlEnabled`.
    expect(parentalControlSettings.get("isParentalControlEnabled")).toBe(true);
    expect(Object.keys(parentalControlSettings.toJSON())).toEqual([
      "engineConfigs",
      "isNetworkSecurityEnabled",
    ]);
  });
});

describe("a rule", () => {
  // With `disabledManually` the week kept in `actualWanSchedule` decides. Blocked hours in it, or
  // no known week at all, make the rule count as not empty; a week known to be free leaves it
  // empty.
  it.each([
    ["nothing set", {}, true],
    ["a blocked site", { blockedURLs: ["games.example"] }, false],
    ["a schedule", { wanSchedule: nights }, false],
    ["a schedule switched off", { disabledManually: true, actualWanSchedule: nights }, false],
    ["an unknown week switched off", { disabledManually: true }, false],
    ["a free week switched off", { disabledManually: true, actualWanSchedule: defaultSchedule }, true],
  ])("with %s is empty or not", async (_, values, isEmpty) => {
    const { ParentalRuleModel } = await controls();
    const { create } = await import("../../../runtime/create");
    expect(create(ParentalRuleModel, values).isEmptyRule()).toBe(isEmpty);
  });

  it("keeps its week aside while the internet is paused", async () => {
    const { ParentalRuleModel } = await controls();
    const { create } = await import("../../../runtime/create");
    const paused = create(ParentalRuleModel);
    paused.setScheduleAttribute(nights);
    expect(paused.get("wanSchedule")).toEqual(nights);
    expect(paused.hasSchedules()).toBe(true);

    // Setting the flag does not move `nights` aside. Nothing has filled `actualWanSchedule` yet,
    // so the active week reads as the free default.
    paused.set({ blockAllManually: true });
    paused.setWanSchedule(DAY_BLOCKED);
    expect(paused.get("wanSchedule")).toEqual(always);
    expect(paused.getActiveScheduleAttribute()).toEqual(defaultSchedule);
    expect(paused.hasSchedules()).toBe(false);
    // During the pause the new range goes into `actualWanSchedule`, and `wanSchedule` stays wholly
    // blocked.
    paused.addBlockedRangeArr(paused.getActiveScheduleAttribute(), [night]);
    expect(paused.get("actualWanSchedule")).toEqual(nights);
    expect(paused.get("wanSchedule")).toEqual(always);
    expect(paused.hasSchedules()).toBe(true);
    // An empty schedule is ignored, so the week that was kept aside remains.
    paused.setScheduleAttribute({});
    expect(paused.getActiveScheduleAttribute()).toEqual(nights);
    // The test does not clear `blockAllManually` itself: a `wanSchedule` that is not wholly
    // blocked is enough to end the pause.
    paused.setWanSchedule(nights);
    expect(paused.isManuallyBlocked()).toBe(false);
  });
});

it("a website is taken once, as long as the router allows", async () => {
  const { WebsiteModel } = await controls();
  const { create } = await import("../../../runtime/create");
  // An accepted address gives an empty message. With the limit of 15, `other.example` passes with
  // 13 characters and `a-very-long-name.example` fails with 24.
  const site = create(WebsiteModel, { currentSites: ["example.com"], maxRuleBlockedURLLength: 15 });
  const message = (url: string) => site.preValidate("url", url);
  expect(message("example.com")).toBe("This website already exists in this list.");
  expect(message("other.example")).toBe("");
  for (const wrong of ["", "no site", "a-very-long-name.example"]) expect(message(wrong)).not.toBe("");
});
