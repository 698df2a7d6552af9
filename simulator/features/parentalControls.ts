/*
 * Writes parental control rules for devices into the simulated router. A rule is kept twice, in
 * the parental control settings and in the profiles of the network security engine, and
 * `deviceGetsRule` writes both so that they match. The scenes give their rules through this order,
 * except for the last, which makes the calls that save either form fail.
 */
import type { WanSchedule } from "../../src/corvex-lib/corvex-vrex/actions/parentalcontrol";
import { fails, type Scene } from "../scene";
import type { World } from "../world";

/**
 * An hour takes two characters, one for each half, so the hours of a day must add up to 24 and
 * give 48 characters.
 */
const [allowed, blocked] = [(hours: number) => "11".repeat(hours), (hours: number) => "00".repeat(hours)];
/**
 * 12 zeros, 28 ones and 8 zeros: blocked until 6:00 and again from 20:00.
 */
const schoolDay = blocked(6) + allowed(14) + blocked(4);

/** Sunday to Thursday, from 20:00 to 6:00 */
export const schoolNights: WanSchedule = {
  sunday: allowed(20) + blocked(4),
  monday: schoolDay,
  tuesday: schoolDay,
  wednesday: schoolDay,
  thursday: schoolDay,
  friday: blocked(6) + allowed(18),
  saturday: allowed(24),
};

interface RuleOrder {
  name: string;
  week?: WanSchedule;
  sites?: string[];
  /** Of the device's record, such as `blockAllManually` */
  properties?: Record<string, string>;
}

export const parentalOrders = {
  /** Another phone gives the device a rule, in both forms of the settings, and switches parental controls on. */
  deviceGetsRule({ router }: World, { name, week = schoolNights, sites = [], properties }: RuleOrder) {
    const entry = router.devices.find(name);
    if (!entry) throw new Error(`no device "${name}" in this home`);
    const { parentalControl, networkSecurity } = router.settings;
    const { profiles } = networkSecurity.engineConfigs;
    // A device with more interfaces than a rule may hold is known to the rule by its first ones
    // only.
    const macAddresses = entry.knownInterfaces
      .map(({ macAddress }) => macAddress)
      .slice(0, parentalControl.maxRuleMACAddresses);
    const rule = { description: "default description", macAddresses };
    // The first address stands for the device, so a new rule replaces its earlier one in both
    // lists.
    const isOther = (other: typeof rule) => other.macAddresses[0] !== macAddresses[0];
    parentalControl.rules = [
      ...parentalControl.rules.filter(isOther),
      { ...rule, isEnabled: true, wanSchedule: week, blockedURLs: sites },
    ];
    // The profile needs two entries for a site: "games.example" becomes itself and
    // "*.games.example". The rule above keeps the plain name.
    const urlWhiteBlackList = { blackList: sites.flatMap((site) => [site, `*.${site}`]), whiteList: [] };
    profiles.deviceSpecificProfiles = [
      ...profiles.deviceSpecificProfiles.filter(isOther),
      { ...rule, internetBlockSchedule: week, urlWhiteBlackList, urlBlockedCategoryIDs: [] },
    ];
    parentalControl.isParentalControlEnabled = true;
    Object.assign(networkSecurity, { isParentalControlEnabled: true, isNetworkSecurityEnabled: true });

    // `properties` comes last and can therefore override `showInPCList`.
    const written = Object.entries({ showInPCList: "true", ...properties }).map(([name, value]) => ({
      name,
      value,
    }));
    // Properties about to be written are dropped first, so that no name stands there twice with
    // different values.
    const kept = entry.properties.filter((known) => !written.some(({ name }) => name === known.name));
    entry.properties = [...kept, ...written];
    router.devices.touch(entry);
  },
};

export const parentalScenes = {
  bedtime: (world) => parentalOrders.deviceGetsRule(world, { name: "Leo's tablet" }),
  /** The Ardent line no longer offers to block sites, but this rule still does. */
  ardentWithSites: (world) => {
    const { node, devices } = world.router;
    node.modelNumber = "TR410";
    for (const { model } of devices.nodes)
      Object.assign(model, { modelNumber: "TR410", deviceType: "router-tr410" });
    parentalOrders.deviceGetsRule(world, {
      name: "Leo's tablet",
      sites: ["games.example", "videos.example"],
    });
  },
  fiftyControlled: (world) => {
    const { devices, settings } = world.router;
    // Both limits are raised to leave room for the 50 rules, as each rule is written in both
    // forms.
    settings.parentalControl.maxRules = settings.networkSecurity.maxRules = 64;
    for (let number = 1; number <= 50; number++) {
      const name = `Tablet ${String(number).padStart(2, "0")}`;
      // The device must be added before its rule, since the order throws for a name it can't find.
      devices.add({ name, kind: "generic-tablet" });
      parentalOrders.deviceGetsRule(world, { name });
    }
  },
  parentalControlFails: (world, times) => {
    // `fails` gives back a scene, which is played at once with the same arguments.
    fails("/parentalcontrol/SetParentalControlSettings", { result: "_ErrorUnexpected" })(world, times);
    fails("/networksecurity/SetNetworkSecuritySettings", { result: "_ErrorUnexpected" })(world, times);
  },
} satisfies Record<string, Scene>;
