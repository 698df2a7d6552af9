import * as v from "valibot";
import * as time from "../../corvex-lib/corvex-util/time";
import { services } from "../../extensions/services";
import { local } from "../../runtime/store";

const key = "timeZonePopup";
const Settled = v.object({ popupHappened: v.boolean(), timeZoneID: v.string() });
/** The nearest zone may be half an hour off, and the router's answer some seconds old. */
const tolerance = 30.5 * 60_000;

/** No conflict is reported any more while the router keeps this zone. */
export const rememberTimeZoneChoice = (timeZoneID: string): void =>
  local.set(key, { popupHappened: true, timeZoneID });

/** Whether the user should be asked about the router's zone. Compares the two wall clocks, not the zones. */
export function checkRouterTimeOffset(routerTime: string, timeZoneID: string): boolean {
  const settled = local.read(key, Settled);
  if (settled?.popupHappened && settled.timeZoneID === timeZoneID) return false;
  const asUtc = time.routerTimeToDate(routerTime.replace(/[+-]\d{4}$/, "+0000")).getTime();
  const now = new Date();
  return Math.abs(asUtc + now.getTimezoneOffset() * 60_000 - now.getTime()) > tolerance;
}

/** A date whose local fields show the router's wall clock. */
export const routerTimeToLocalShiftedDate = (routerTime: string): Date | undefined =>
  routerTime ? time.routerTimeToLocalShiftedDate(routerTime) : undefined;

export const uses24Hours = (): boolean => services().util?.is24Hour.isUsing24Hour() ?? false;

/** "9:05 AM" as the app writes it: "9:05 am". Other languages' words keep their case. */
export const lowerCaseAmPm = (time: string): string =>
  time.replace(/\s[AP]M$/, (half) => ` ${half.trim().toLowerCase()}`);

/** The time of day in the phone's own format, with two digits each: "09:05 am". */
export const phoneTimeStr = (date: Date): string =>
  lowerCaseAmPm(
    date.toLocaleTimeString(navigator.language || "en-US", {
      numberingSystem: "latn",
      hour: "2-digit",
      minute: "2-digit",
      hourCycle: uses24Hours() ? "h23" : "h12",
    }),
  );

/** The time of day as the app shows it: "9:05" on a 24-hour phone, else "09:05 am". */
export const parseTimeStr = (date: Date): string =>
  uses24Hours() ? `${date.getHours()}:${String(date.getMinutes()).padStart(2, "0")}` : phoneTimeStr(date);
