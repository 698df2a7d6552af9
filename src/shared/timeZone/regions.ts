/*
 * Turns a router's zone id into two short texts: the offset, cut out of the router's own
 * description, and the places, looked up in a fixed table. getRouterTimeZoneInfo joins the two.
 * The table only marks its texts for translation; they are translated at each lookup.
 */
import type { TimeSettings } from "../../corvex-lib/corvex-vrex/actions/locale";
import { t, text } from "../../runtime/text/translate";

/** By the router's own zone ids */
const timeZoneRegions: Readonly<Record<string, string>> = {
  "GMT0-NO-DST": text("Gambia, Liberia, Morocco"),
  "GST-4-NO-DST": text("Armenia"),
  "EST5-NO-DST": text("Indiana East, Colombia, Panama"),
  "AEST-10": text("Australia"),
  "MST7-NO-DST": text("Arizona"),
  "PKT-5-NO-DST": text("Pakistan, Russia"),
  "ALMT-6-NO-DST": text("Bangladesh, Russia"),
  AZOT1: text("Azores"),
  BRT3: text("Brazil East, Greenland"),
  "HST10-NO-DST": text("Hawaii"),
  CST6: text("Central Time (USA & Canada)"),
  PST8: text("Pacific Time (USA & Canada)"),
  "JST-9-NO-DST": text("Japan, Korea"),
  EST5: text("Eastern Time (USA & Canada)"),
  "ICT-7-NO-DST": text("Thailand, Russia"),
  "HKT-8-NO-DST": text("China, Hong Kong, Australia Western"),
  "WST11-NO-DST": text("Midway Island, Samoa"),
  "FJT-12-NO-DST": text("Fiji"),
  "NZST-12": text("New Zealand"),
  "SBT-11-NO-DST": text("Solomon Islands"),
  "CET-1": text("France, Germany, Italy"),
  "MAT2-NO-DST": text("Mid-Atlantic"),
  "MHT12-NO-DST": text("Kwajalein"),
  "AST-3-NO-DST": text("Turkey, Iraq, Jordan, Kuwait"),
  "CET-1-NO-DST": text("Tunisia"),
  "ART3-NO-DST": text("Guyana"),
  "IST-05:30-NO-DST": text("Mumbai, Kolkata, Chennai, New Delhi"),
  "VET4-NO-DST": text("Bolivia, Venezuela"),
  GMT0: text("England"),
  "SAST-2-NO-DST": text("South Africa"),
  AKST9: text("Alaska"),
  MST7: text("Mountain Time (USA & Canada)"),
  CLT4: text("Chile Time (Chile, Antarctica)"),
  AST4: text("Atlantic Time (Canada, Greenland, Atlantic Islands)"),
  "NST03:30": text("Newfoundland"),
  "EET-2": text("Greece, Ukraine, Romania"),
  "GST-10-NO-DST": text("Guam, Russia"),
  "CST6-NO-DST": text("Mexico"),
  "SGT-8": text("Singapore, Taiwan, Russia"),
  "SGT-8-NO-DST": text("Singapore, Taiwan, Russia"),
};

/**
 * The id must match exactly: "CET-1" gives France, Germany and Italy, "CET-1-NO-DST" gives
 * Tunisia. An unknown id gives an empty string, and the own-key test keeps a name such as
 * "toString" from finding an inherited member.
 */
export const getRegionStr = (timeZoneID: string): string =>
  Object.hasOwn(timeZoneRegions, timeZoneID) ? t(timeZoneRegions[timeZoneID] ?? "") : "";

/** The offset in a zone's description: "GMT-08:00" of "(GMT-08:00) Pacific Time". */
export const getGMTStr = (description: string): string => /\(([^)]*)\)/.exec(description)?.[1] ?? "";

/** The offset and the region of the settings' zone; both are empty for a zone that the router does not describe. */
export function getRouterTimeZoneInfo({
  timeZoneID,
  supportedTimeZones,
}: Pick<TimeSettings, "timeZoneID" | "supportedTimeZones">): { time: string; location: string } {
  // The empty object stands in when no zone matches, so that description is undefined instead of
  // the destructuring throwing.
  const { description } = supportedTimeZones.find((zone) => zone.timeZoneID === timeZoneID) ?? {};
  // The region is never given alone: an id that the table knows but the router does not describe
  // yields two empty strings. A description without parentheses still gives the region, with an
  // empty time.
  return description
    ? { time: getGMTStr(description), location: getRegionStr(timeZoneID) }
    : { time: "", location: "" };
}
