import { ruleCollection } from "../../../../extensions/models/parentalControls/rules";
import { parentalControlSettings } from "../../../../extensions/models/parentalControls/settings";
import type { RuleEdit } from "../../../../shared/parentalControls/save";

export const maxSites = (): number => parentalControlSettings.get("maxRuleBlockedURLs");

/** Each address once, in ascending order */
export const sorted = (sites: Iterable<string>): string[] => [...new Set(sites)].sort();

export const without = (sites: readonly string[], others: readonly string[]): string[] =>
  sites.filter((site) => !others.includes(site));

/** The sites that any device's rule blocks */
export const getAllDeviceRules = (): string[] =>
  sorted([...ruleCollection].flatMap((rule) => rule.get("blockedURLs")));

/** Only the difference is applied, so a site that another phone has added meanwhile stays. */
export const changeSites =
  (added: readonly string[], removed: readonly string[]): RuleEdit =>
  (rule) => {
    const kept = without(sorted(rule.get("blockedURLs")), removed);
    rule.setBlockedURLs([...kept, ...without(added, kept)]);
    return kept.length + added.length === 0 ? "remove" : "add";
  };
