/*
 * Reads and writes the parental control settings in two wire forms and gives screens one form, a
 * switch and a list of rules. `parse` turns network security profiles into rules, and `toJSON`
 * turns them back around the `engineConfigs` that were read, so such a write needs an earlier
 * read. `chooseActions` has to pick the actions that fit the form first. `verifyRuleMatchDevices`
 * adapts the rules to the devices and hands them to `ruleCollection`. `merge` joins edited and
 * latest rules one by one against their common base.
 */
import {
  blockScheduleToGrid,
  gridToBlockSchedule,
  modListForSave,
  scrubListForDisplay,
} from "../../../corvex-lib/corvex-util/networkSecurity";
import { getUpdatedRules } from "../../../corvex-lib/corvex-util/parentalControls";
import type { ActionPath } from "../../../corvex-lib/corvex-vrex/actions";
import type {
  DeviceProfile,
  EngineConfigs,
  NetworkSecuritySettings,
  SetNetworkSecurityRequest,
} from "../../../corvex-lib/corvex-vrex/actions/networksecurity";
import type { ParentalControlSettings as PlainSettings } from "../../../corvex-lib/corvex-vrex/actions/parentalcontrol";
import type { Answer } from "../../../corvex-lib/corvex-vrex/contract";
import { create } from "../../../runtime/create";
import { isEqual } from "../../../runtime/paths";
import { Failure } from "../../../vrex-js/failure";
import { VantrelModel } from "../vantrelModel";
import { outputOf } from "../wireTypes";
import type { RuleRecord } from "./rule";
import { isSameDevice, ruleCollection, withoutEmptyDays } from "./rules";
import { hasNetworkSecurity, hasNetworkSecurity3 } from "./support";

interface SettingsForm
  extends Omit<PlainSettings, "rules">,
    Partial<Omit<NetworkSecuritySettings, keyof PlainSettings>> {
  rules: readonly RuleRecord[];
}

type WireSettings = PlainSettings | NetworkSecuritySettings;

/** The device list, as far as the rules need it */
type Devices = Iterable<{ attributes: { knownMACAddresses: readonly string[] } }>;

const emptyProfile = () => ({
  description: "",
  urlWhiteBlackList: { blackList: [], whiteList: [] },
  urlBlockedCategoryIDs: [],
});

/**
 * When which device may use the internet, and which sites. Newer routers keep it with their network security; screens
 * see the same list of rules.
 */
class ParentalControlSettings extends VantrelModel<SettingsForm, WireSettings> {
  override getCommand: ActionPath = "/parentalcontrol/GetParentalControlSettings";
  override setCommand: ActionPath = "/parentalcontrol/SetParentalControlSettings";
  override defaults = (): SettingsForm => ({
    isParentalControlEnabled: false,
    isThreatDetectionEnabled: false,
    isMaliciousWebsiteDetectionEnabled: false,
    rules: [],
    maxRuleDescriptionLength: 0,
    maxRuleMACAddresses: 0,
    maxRuleBlockedURLLength: 0,
    maxRuleBlockedURLs: 0,
    maxRules: 0,
  });
  /** Addresses that devices have got since the router was given their rules, so that they get round them */
  readonly newAddresses = new Set<string>();
  /**
   * Kept by reference and walked anew at each call, so a later call without an argument sees the
   * list's present content.
   */
  #devices: Devices | undefined;

  /** To be called once the router's services are known. */
  chooseActions(): void {
    // `parse` and `toJSON` ask for the service each time they run, while the actions are fixed
    // here. Without this call the plain actions stay, and a network security request would go to
    // the wrong one.
    [this.getCommand, this.setCommand] = hasNetworkSecurity()
      ? ["/networksecurity/GetNetworkSecuritySettings", "/networksecurity/SetNetworkSecuritySettings"]
      : ["/parentalcontrol/GetParentalControlSettings", "/parentalcontrol/SetParentalControlSettings"];
  }

  override parse(answer: Answer<WireSettings>): Partial<SettingsForm> | undefined {
    const output = outputOf(answer) as Partial<SettingsForm> | undefined;
    const { engineConfigs } = output ?? {};
    // When there is no output, undefined is returned, and `take` then leaves the attributes as
    // they are.
    return engineConfigs && hasNetworkSecurity() ? fromProfiles(output ?? {}, engineConfigs) : output;
  }

  override toJSON(): Partial<SettingsForm> | SetNetworkSecurityRequest {
    const { isParentalControlEnabled, engineConfigs } = this.attributes;
    const rules = this.attributes.rules.map((rule) => ({
      ...rule,
      wanSchedule: withoutEmptyDays(rule.wanSchedule),
    }));
    if (!hasNetworkSecurity()) return { isParentalControlEnabled, rules };
    // A write replaces every profile, also those that the router has not told.
    if (!engineConfigs) throw new Failure("refused", { result: "ErrorUnknownProfiles" });
    // Only the device profiles are rebuilt from the rules; the global one goes back as
    // `fromProfiles` stored it.
    const profiles = { ...engineConfigs.profiles, deviceSpecificProfiles: rules.map(toProfile) };
    const request = { engineConfigs: { ...engineConfigs, profiles } };
    // Here one switch serves for everything: `fromProfiles` read it from
    // `isNetworkSecurityEnabled`, and it returns under that name.
    if (!hasNetworkSecurity3()) return { ...request, isNetworkSecurityEnabled: isParentalControlEnabled };
    const { isThreatDetectionEnabled = false, isMaliciousWebsiteDetectionEnabled = false } = this.attributes;
    return {
      ...request,
      ...{ isThreatDetectionEnabled, isMaliciousWebsiteDetectionEnabled, isParentalControlEnabled },
    };
  }

  /** Brings the rules in line with the devices; without any given, with those of the last time. */
  verifyRuleMatchDevices(devices = this.#devices): void {
    this.#devices = devices;
    if (!devices) return;
    const known = Array.from(devices, ({ attributes }) => attributes);
    const rules = getUpdatedRules(this.attributes, known);
    // Collected before the rules are replaced below. The addresses of all rules count together, so
    // one that moves from one rule to another is not new.
    const held = new Set(this.get("rules").flatMap(({ macAddresses }) => macAddresses));
    for (const address of rules.flatMap(({ macAddresses }) => macAddresses)) {
      if (!held.has(address)) this.newAddresses.add(address);
    }
    this.keepCopy("rules", rules);
    ruleCollection.setRules(this.get("rules"));
  }

  /** Rules are changed, added and removed one by one. */
  protected override merge(base: SettingsForm, edited: SettingsForm, latest: SettingsForm): SettingsForm {
    return { ...super.merge(base, edited, latest), rules: merged(base.rules, edited.rules, latest.rules) };
  }
}

const ruleOf = (rules: readonly RuleRecord[], { macAddresses }: RuleRecord): RuleRecord | undefined =>
  rules.find((rule) => isSameDevice(rule.macAddresses, macAddresses));

/** The present rules with what was changed, added and removed since an earlier state. */
function merged(
  before: readonly RuleRecord[],
  mine: readonly RuleRecord[],
  now: readonly RuleRecord[],
): RuleRecord[] {
  // By example, with letters for addresses: before is [A, B], mine is [A changed, C] and now is
  // [A, B, D]. Changed holds A and C, since C has no earlier state to equal. B is dropped from
  // kept because mine lacks it, and D stays because before lacks it. The result is [A changed, D,
  // C].
  const isChanged = (rule: RuleRecord) => !isEqual(rule, ruleOf(before, rule));
  const changed = mine.filter(isChanged);
  const kept = now.filter((rule) => !ruleOf(before, rule) || ruleOf(mine, rule));
  // A rule that was edited in mine but has gone from now comes back at the end; one that mine left
  // untouched stays gone.
  const added = changed.filter((rule) => !ruleOf(kept, rule));
  return [...kept.map((rule) => ruleOf(changed, rule) ?? rule), ...added];
}

function fromProfiles(output: Partial<SettingsForm>, engineConfigs: EngineConfigs): Partial<SettingsForm> {
  const { profiles } = engineConfigs;
  const { isNetworkSecurityEnabled = false, maxTotalAllowedURLs } = output;
  // The derived values follow the spread of the answer so that they replace its own. A limit of 25
  // entries becomes 12 sites, and a missing limit stays missing. The empty global profile gives
  // way to one that the router sends.
  return {
    ...output,
    ...(!hasNetworkSecurity3() && { isParentalControlEnabled: isNetworkSecurityEnabled }),
    // Every site takes two entries on the router.
    ...(maxTotalAllowedURLs !== undefined && { maxTotalAllowedURLs: Math.floor(maxTotalAllowedURLs / 2) }),
    engineConfigs: { ...engineConfigs, profiles: { globalProfile: emptyProfile(), ...profiles } },
    rules: profiles.deviceSpecificProfiles.map(toRule),
  };
}

/**
 * `isEnabled` is not taken from the profile: every rule read this way counts as enabled.
 */
const toRule = (profile: DeviceProfile): RuleRecord => ({
  isEnabled: true,
  description: profile.description,
  macAddresses: profile.macAddresses,
  wanSchedule: blockScheduleToGrid(profile.internetBlockSchedule),
  blockedURLs: scrubListForDisplay(profile.urlWhiteBlackList.blackList),
  allowedURLs: scrubListForDisplay(profile.urlWhiteBlackList.whiteList),
  urlBlockedCategoryIDs: profile.urlBlockedCategoryIDs,
});

function toProfile(rule: RuleRecord): DeviceProfile {
  // When no block schedule results from the week, the field is left out of the profile instead of
  // being sent empty.
  const internetBlockSchedule = gridToBlockSchedule(rule.wanSchedule);
  return {
    description: rule.description,
    macAddresses: rule.macAddresses,
    ...(internetBlockSchedule && { internetBlockSchedule }),
    urlWhiteBlackList: { blackList: modListForSave(rule.blockedURLs), whiteList: [] },
    urlBlockedCategoryIDs: rule.urlBlockedCategoryIDs ?? [],
  };
}

export const parentalControlSettings = create(ParentalControlSettings);
