/*
 * Holds the age presets and the two special groups as fixed data, and merges the presets with the
 * lists that a router brings. The screen calls `presetsWith` for its cards, and a chosen preset
 * goes to the draft, which also uses `specialGroups` and `union` to keep a special group blocked
 * or allowed as a whole.
 */
import { type MarkupText, markupText, text } from "../../../../runtime/text/translate";

export interface CategoryList {
  /** Also the `description` of a rule that was saved with it */
  filterName: string;
  urlBlockedCategoryIDs: readonly number[];
}

export interface Preset extends CategoryList {
  description: string;
}

/** Categories outside the groups, which are blocked or allowed together. */
export interface SpecialGroup {
  shortID: "untested" | "malicious";
  groupName: string;
  description: MarkupText;
  /** The first one says whether the group is blocked. */
  blockedIDs: readonly [number, ...number[]];
}

export const off = "Off";

/**
 * 82 has to stay first: as `blockedIDs[0]` it decides for the other seven. A list with 82 gains
 * them all, and one without it loses them.
 */
const maliciousIDs = [82, 94, 95, 74, 75, 79, 78, 92] as const;

/**
 * Ordered as the slides of the carousel, with "Off" at index 0, the slide used for an unknown
 * name. The malicious IDs are not written here, since `presetsWith` adds them.
 */
const filters: readonly Preset[] = [
  { filterName: off, description: text("Nothing is currently blocked"), urlBlockedCategoryIDs: [] },
  {
    filterName: "Child",
    description: text("Recommended for ages 8 and under"),
    urlBlockedCategoryIDs: [
      59, 50, 51, 48, 42, 55, 53, 30, 36, 22, 35, 63, 70, 71, 57, 56, 89, 88, 86, 72, 1, 3, 6, 4, 5, 10, 8,
      26, 25, 9, 11, 14, 15, 16, 47, 39,
    ],
  },
  {
    filterName: "Pre-Teen",
    description: text("Recommended for ages 9-12"),
    urlBlockedCategoryIDs: [
      30, 22, 63, 71, 57, 88, 86, 72, 1, 3, 6, 4, 5, 10, 8, 26, 25, 9, 11, 14, 15, 16, 47, 39,
    ],
  },
  {
    filterName: "Teen",
    description: text("Recommended for ages 13-17"),
    urlBlockedCategoryIDs: [86, 72, 1, 3, 6, 10, 8, 26, 25, 9, 11, 14, 47],
  },
  { filterName: "Adult", description: text("Recommended for ages 18+"), urlBlockedCategoryIDs: [] },
];

export const specialGroups: readonly SpecialGroup[] = [
  {
    shortID: "untested",
    groupName: text("Untested Websites"),
    description: markupText(
      "<span>Sites we haven't tested or classified yet.</span> The internet is a huge place, and we haven't seen everything. By allowing Untested Websites, you make sure we'll see it once you do. We'll take a look and then add it to our filters.",
    ),
    blockedIDs: [90],
  },
  {
    shortID: "malicious",
    groupName: text("Malicious Websites"),
    description: markupText(
      "Sites that involve malicious domains, malware accomplice, disease vector, hacking, scam, ransomware, phishing, spyware. We highly recommend to keep this setting 'Blocked.'",
    ),
    blockedIDs: maliciousIDs,
  },
];

/**
 * Keeps the order of first appearance and drops duplicates: [1, 82] and [82, 94] give [1, 82, 94].
 * The result is a new array, so neither input changes.
 */
export const union = (list: readonly number[], more: readonly number[]): number[] => [
  ...new Set([...list, ...more]),
];

/** The five presets on one router: its own list of the same name wins, and all but "Off" block malicious sites. */
export const presetsWith = (predefinedFilters: readonly CategoryList[]): Preset[] =>
  filters.map((preset) => {
    // The names must match exactly. Only the list is taken from the router; the description stays
    // the app's own.
    const { urlBlockedCategoryIDs } =
      predefinedFilters.find(({ filterName }) => filterName === preset.filterName) ?? preset;
    // An Adult preset without a router's list ends up with the eight malicious IDs alone.
    return {
      ...preset,
      urlBlockedCategoryIDs: union(urlBlockedCategoryIDs, preset.filterName === off ? [] : maliciousIDs),
    };
  });
