import { ruleCollection } from "../../../../extensions/models/parentalControls/rules";
import { parentalControlSettings } from "../../../../extensions/models/parentalControls/settings";

export const maxSites = (): number => parentalControlSettings.get("maxRuleBlockedURLs");

/** Each address once, in ascending order */
export const sorted = (sites: Iterable<string>): string[] => [...new Set(sites)].sort();

export const without = (sites: readonly string[], others: readonly string[]): string[] =>
  sites.filter((site) => !others.includes(site));

/** The sites that any device's rule blocks */
export const getAllDeviceRules = (): string[] =>
  sorted([...ruleCollection].flatMap((rule) => rule.get("blockedURLs")));
