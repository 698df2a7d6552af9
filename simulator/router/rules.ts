/*
 * Brings two stores of parental control, the router's own rules and the device profiles of network
 * security, into one form, so that limits and access are judged alike for both. accessOf takes the
 * store that is in force, keeps the rules that name the device's address and looks up the present
 * half hour in their schedules. refuseBeyondLimits stands outside that path and throws a Refusal
 * at the first breach it meets.
 */
import type { ParentalControlLimits } from "../../src/corvex-lib/corvex-vrex/actions/parentalcontrol";
import { Refusal } from "./call";
import { routerTime } from "./clock";
import type { Router } from "./router";
import type { RouterSettings } from "./settings";

/** A parental-control rule or a device profile, in one form */
interface Rule {
  description: string;
  macAddresses: string[];
  /**
   * By lower-case English day name, a string with one character for each half hour. Without it the
   * rule blocks no time.
   */
  week: Record<string, string> | undefined;
  sites: string[];
  categories: number[];
}

export const fromRule = (rule: RouterSettings["parentalControl"]["rules"][number]): Rule => ({
  ...rule,
  week: rule.wanSchedule,
  sites: rule.blockedURLs,
  categories: [],
});

type Profile =
  RouterSettings["networkSecurity"]["engineConfigs"]["profiles"]["deviceSpecificProfiles"][number];

/** A profile holds each site twice, the second time for its subdomains. */
export const fromProfile = (profile: Profile): Rule => ({
  ...profile,
  week: profile.internetBlockSchedule,
  sites: profile.urlWhiteBlackList.blackList.filter((site) => !site.startsWith("*.")),
  categories: profile.urlBlockedCategoryIDs,
});

export function refuseBeyondLimits(rules: Rule[], limits: ParentalControlLimits): void {
  // Limits count UTF-8 bytes, not characters: "Küche" has 5 characters but takes 6 bytes.
  const isLonger = (text: string, limit: number) => new TextEncoder().encode(text).length > limit;
  if (rules.length > limits.maxRules) throw new Refusal("ErrorTooManyRules");
  for (const { description, macAddresses, sites } of rules) {
    if (macAddresses.length === 0) throw new Refusal("ErrorMissingMACAddress");
    if (macAddresses.length > limits.maxRuleMACAddresses) throw new Refusal("ErrorTooManyMACAddresses");
    // A missing limit counts as 0, which refuses any description but an empty one.
    if (isLonger(description, limits.maxRuleDescriptionLength ?? 0))
      throw new Refusal("ErrorDescriptionTooLong");
    if (sites.length > limits.maxRuleBlockedURLs) throw new Refusal("ErrorTooManyBlockedURLs");
    if (sites.some((site) => isLonger(site, limits.maxRuleBlockedURLLength)))
      throw new Refusal("ErrorBlockedURLTooLong");
  }
}

function rulesInForce({ services, settings: { parentalControl, networkSecurity } }: Router): Rule[] {
  // Any listed path that contains this one counts, NetworkSecurity3 too. The router's own rules
  // then no longer matter, even if they are enabled.
  if (!services.offers("/networksecurity/NetworkSecurity")) {
    const { isParentalControlEnabled, rules } = parentalControl;
    return isParentalControlEnabled ? rules.filter(({ isEnabled }) => isEnabled).map(fromRule) : [];
  }
  const isOn = services.offers("/networksecurity/NetworkSecurity3")
    ? networkSecurity.isParentalControlEnabled
    : networkSecurity.isNetworkSecurityEnabled;
  return isOn ? networkSecurity.engineConfigs.profiles.deviceSpecificProfiles.map(fromProfile) : [];
}

/** What the router does at this moment to the address that a device uses. It shares no arithmetic with the app. */
export function accessOf(router: Router, name: string) {
  const address = router.devices.addressOf(name);
  const own = rulesInForce(router).filter(({ macAddresses }) => macAddresses.includes(address));
  const isBlocked = own.some(({ week }) => {
    // The first 19 characters are the router's wall time without its offset. Read as UTC, they
    // give the same hours whatever the time zone of the machine that runs this.
    const wall = new Date(`${routerTime(router.settings.clock, router.now).slice(0, 19)}Z`);
    const day = wall.toLocaleDateString("en-US", { weekday: "long", timeZone: "UTC" }).toLowerCase();
    // At 21:40 the index is 21 * 2 + 1 = 43, the half hour from 21:30. A missing week, day or
    // character does not block.
    return week?.[day]?.[wall.getUTCHours() * 2 + (wall.getUTCMinutes() < 30 ? 0 : 1)] === "0";
  });
  return {
    isBlocked,
    blockedSites: own.flatMap(({ sites }) => sites),
    blockedCategories: own.flatMap(({ categories }) => categories),
  };
}
