/*
 * Keeps one live model for each device's rule and brings that list in line with plain records.
 * `setRules` matches records to models by their MAC addresses, fills them, drops models without a
 * record and then repairs weeks with empty days. The settings model feeds it after matching its
 * rules with the devices, and uses `withoutEmptyDays` again when it builds a request. Reports of
 * empty days run beside this and are not waited for.
 */
import { DAY_UNBLOCKED, weekDays } from "../../../corvex-lib/corvex-util/week";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import type { WanSchedule } from "../../../corvex-lib/corvex-vrex/actions/parentalcontrol";
import { create } from "../../../runtime/create";
import { Collection } from "../../../runtime/mvc/collection";
import { services } from "../../services";
import { ParentalRuleModel, type RuleRecord } from "./rule";
import { hasNetworkSecurity, hasNetworkSecurity3 } from "./support";

/** A rule belongs to its device by the same addresses in the same order. */
export const isSameDevice = (addresses: readonly string[], others: readonly string[]): boolean =>
  addresses.length === others.length && addresses.every((address, index) => address === others[index]);

class RuleCollection extends Collection<ParentalRuleModel> {
  override model = ParentalRuleModel;

  /** Follows the records: known rules are updated in place, new ones added, the others removed. */
  setRules(rules: readonly RuleRecord[]): void {
    for (const record of rules) {
      const { isEnabled, description } = record;
      // Order counts: for a rule held under [A, B], a record with [B, A] finds nothing, so a new
      // model is made and `getLostRules` removes the old one.
      const known = this.getRule(record.macAddresses);
      const rule = known ?? create(ParentalRuleModel);
      // A new rule is filled in silence because it joins the collection only below; a change to a
      // known one is announced.
      rule.set({ isEnabled, description }, { silent: !known });
      copyInto(rule, record);
      if (!known) this.add(rule);
    }
    this.getLostRules(rules);
    this.verifyRulesNoEmpty("GET");
  }

  /** Removes the rules that none of the records stands for. */
  getLostRules(rules: readonly RuleRecord[]): void {
    for (const rule of this.models) {
      const isKept = rules.some((record) => isSameDevice(record.macAddresses, rule.get("macAddresses")));
      if (!isKept) this.remove(rule);
    }
  }

  getRule(macAddresses: readonly string[]): ParentalRuleModel | undefined {
    return this.find((rule) => isSameDevice(rule.get("macAddresses"), macAddresses));
  }

  override toJSON(): RuleRecord[] {
    return this.map((rule) => rule.toJSON());
  }

  /** Some routers lose a day of a week. It becomes a free one, and the maker hears of it. */
  verifyRulesNoEmpty(source: "GET" | "SET"): void {
    for (const rule of this.models) {
      const week = rule.get("wanSchedule");
      const empty = weekDays.filter((day) => week[day] === "");
      // `week` keeps its empty days, since the repair builds a new object, so the report below
      // still shows them.
      if (empty.length > 0) rule.setWanSchedule(withoutEmptyDays(week));
      for (const _day of empty) void reportEmptyDay(source, week);
    }
  }
}

export const withoutEmptyDays = (week: WanSchedule): WanSchedule => {
  const empty = weekDays.filter((day) => week[day] === "");
  return empty.length === 0
    ? week
    : { ...week, ...Object.fromEntries(empty.map((day) => [day, DAY_UNBLOCKED])) };
};

function copyInto(rule: ParentalRuleModel, record: RuleRecord): void {
  rule.setMacAddresses(record.macAddresses);
  rule.setBlockedURLs(record.blockedURLs);
  rule.setWanSchedule(record.wanSchedule);
  if (hasNetworkSecurity()) {
    // A missing list becomes an empty one; otherwise a known rule would keep the entries of an
    // earlier record.
    rule.setAllowedURLs(record.allowedURLs ?? []);
    rule.setBlockedCategoryIDs(record.urlBlockedCategoryIDs ?? []);
  }
  if (hasNetworkSecurity3()) {
    rule.setNetworkSecuritySettings(
      record.isThreatDetectionEnabled,
      record.isMaliciousWebsiteDetectionEnabled,
    );
  }
}

async function reportEmptyDay(source: string, ruleModel: WanSchedule): Promise<void> {
  // A failed read still leads to a report, with empty texts for model and firmware.
  const info = await vrex.send("/core/GetDeviceInfo").then(
    ({ output }) => output,
    () => undefined,
  );
  services().mintReport?.logEvent("PC - Empty day error", {
    source,
    routerModel: info ? `${info.modelNumber} (v${info.hardwareVersion ?? 1})` : "",
    firmwareVersion: info?.firmwareVersion ?? "",
    ruleModel,
  });
}

export const ruleCollection = create(RuleCollection);
