/*
 * Knows the router's time zones and writes its time text. Standard offsets are worked out from the
 * zone ids, while daylight saving comes from Intl through a place in the zone. The same table
 * gives the list of supported zones and the match for the machine's own zone.
 */
import type { TimeZone } from "../../src/corvex-lib/corvex-vrex/actions/locale";

/** The router's own names of its zones, their regions, and for those with daylight saving a place that keeps it. */
const zones: [id: string, region: string, place?: string][] = [
  ["MHT12-NO-DST", "Kwajalein"],
  ["WST11-NO-DST", "Midway Island, Samoa"],
  ["HST10-NO-DST", "Hawaii"],
  ["AKST9", "Alaska", "America/Anchorage"],
  ["PST8", "Pacific Time (USA & Canada)", "America/Los_Angeles"],
  ["MST7", "Mountain Time (USA & Canada)", "America/Denver"],
  ["MST7-NO-DST", "Arizona"],
  ["CST6", "Central Time (USA & Canada)", "America/Chicago"],
  ["CST6-NO-DST", "Mexico"],
  ["EST5", "Eastern Time (USA & Canada)", "America/New_York"],
  ["EST5-NO-DST", "Indiana East, Colombia, Panama"],
  ["AST4", "Atlantic Time (Canada, Greenland, Atlantic Islands)", "America/Halifax"],
  ["CLT4", "Chile Time (Chile, Antarctica)", "America/Santiago"],
  ["VET4-NO-DST", "Bolivia, Venezuela"],
  ["NST03:30", "Newfoundland", "America/St_Johns"],
  ["BRT3", "Brazil East, Greenland", "America/Sao_Paulo"],
  ["ART3-NO-DST", "Guyana"],
  ["MAT2-NO-DST", "Mid-Atlantic"],
  ["AZOT1", "Azores", "Atlantic/Azores"],
  ["GMT0-NO-DST", "Gambia, Liberia, Morocco"],
  ["GMT0", "England", "Europe/London"],
  ["CET-1", "France, Germany, Italy", "Europe/Paris"],
  ["CET-1-NO-DST", "Tunisia"],
  ["EET-2", "Greece, Ukraine, Romania", "Europe/Athens"],
  ["SAST-2-NO-DST", "South Africa"],
  ["AST-3-NO-DST", "Turkey, Iraq, Jordan, Kuwait"],
  ["GST-4-NO-DST", "Armenia"],
  ["PKT-5-NO-DST", "Pakistan, Russia"],
  ["IST-05:30-NO-DST", "Mumbai, Kolkata, Chennai, New Delhi"],
  ["ALMT-6-NO-DST", "Bangladesh, Russia"],
  ["ICT-7-NO-DST", "Thailand, Russia"],
  ["HKT-8-NO-DST", "China, Hong Kong, Australia Western"],
  ["SGT-8", "Singapore, Taiwan, Russia", "Asia/Singapore"],
  ["SGT-8-NO-DST", "Singapore, Taiwan, Russia"],
  ["JST-9-NO-DST", "Japan, Korea"],
  ["AEST-10", "Australia", "Australia/Sydney"],
  ["GST-10-NO-DST", "Guam, Russia"],
  ["SBT-11-NO-DST", "Solomon Islands"],
  ["NZST-12", "New Zealand", "Pacific/Auckland"],
  ["FJT-12-NO-DST", "Fiji"],
];

/** Minutes east of UTC: "PST8" lies eight hours west. */
function standardOffset(id: string): number {
  // Despite its name, west holds the minus sign, which means east: "CET-1" gives 60, "NST03:30"
  // gives -210.
  const [, west = "", hours = 0, minutes = 0] = id.match(/(-?)(\d+)(?::(\d+))?/) ?? [];
  const offset = Number(hours) * 60 + Number(minutes);
  // Negating 0 would give -0.
  return offset === 0 ? 0 : west ? offset : -offset;
}

/** "-07:00"; without a colon in the router's clock. */
function offsetText(minutes: number, colon = ""): string {
  // Splits the size without its sign: -210 becomes 3 and 30, thus "-0330". Rounding -3.5 down
  // would give 4 hours.
  const [hours, rest] = [Math.floor(Math.abs(minutes) / 60), Math.abs(minutes) % 60];
  const two = (value: number) => String(value).padStart(2, "0");
  return `${minutes < 0 ? "-" : "+"}${two(hours)}${colon}${two(rest)}`;
}

/**
 * Offset and description show standard time all year: PST8 reads "(GMT-08:00) Pacific Time (USA &
 * Canada)" in summer too.
 */
export const supportedTimeZones: TimeZone[] = zones.map(([timeZoneID, region, place]) => ({
  timeZoneID,
  utcOffsetMinutes: standardOffset(timeZoneID),
  observesDST: place !== undefined,
  description: `(GMT${offsetText(standardOffset(timeZoneID), ":")}) ${region}`,
}));

function offsetAt(place: string, date: Date): number {
  // The long form reads "GMT-07:00" for Los Angeles in summer, which gives -420. Plain "GMT" has
  // no digits to match and gives 0.
  const parts = new Intl.DateTimeFormat("en-US", { timeZone: place, timeZoneName: "longOffset" });
  const name = parts.formatToParts(date).find(({ type }) => type === "timeZoneName")?.value ?? "";
  const [, sign, hours = 0, minutes = 0] = name.match(/([+-])(\d+):(\d+)/) ?? [];
  return (sign === "-" ? -1 : 1) * (Number(hours) * 60 + Number(minutes));
}

/**
 * The adjustment has no effect for a zone that has no place in the table.
 */
export interface ClockSettings {
  timeZoneID: string;
  autoAdjustForDST: boolean;
}

/** The router's time text: its wall clock, then its offset, as in "2026-10-02T18:30:00-0700". */
export function routerTime({ timeZoneID, autoAdjustForDST }: ClockSettings, at: number): string {
  const place = zones.find(([id]) => id === timeZoneID)?.[2];
  const offset = place && autoAdjustForDST ? offsetAt(place, new Date(at)) : standardOffset(timeZoneID);
  // Moves the moment by the offset and prints it as if it were UTC, cutting off milliseconds and
  // "Z". With -420 minutes, 01:30 UTC becomes 18:30 of the day before.
  return new Date(at + offset * 60_000).toISOString().slice(0, 19) + offsetText(offset);
}

/** The zone of the machine on which the home runs, so that the router's clock and the phone's agree. */
export function localTimeZone(): ClockSettings {
  const year = new Date().getFullYear();
  // getTimezoneOffset counts minutes west of UTC, so the sign is turned to count east.
  const [winter, summer] = [new Date(year, 0, 1), new Date(year, 6, 1)].map(
    (date) => -date.getTimezoneOffset(),
  );
  // Daylight saving adds to the offset, so the smaller one is standard time in both hemispheres:
  // Sydney has 660 in January and 600 in July, which gives 600.
  const offset = Math.min(winter as number, summer as number);
  const fits = supportedTimeZones.filter(({ utcOffsetMinutes }) => utcOffsetMinutes === offset);
  // Several zones can share an offset, as MST7 and MST7-NO-DST do. The first that agrees on
  // daylight saving wins, then the first with the offset, and GMT0-NO-DST if none has it.
  const zone = fits.find(({ observesDST }) => observesDST === (winter !== summer)) ?? fits[0];
  return { timeZoneID: zone?.timeZoneID ?? "GMT0-NO-DST", autoAdjustForDST: winter !== summer };
}
