import { DateTime, FixedOffsetZone } from "luxon";
import { getLocalTime } from "../../extensions/models/localeModel";
import { timeZoneModel } from "../../extensions/models/routerAdminModel";
import { TotalMinutesOfDay } from "./schedule";

/** Now, in the router's zone; in the phone's while that is unknown. */
export function getRouterMoment(): DateTime {
  const offset = clockOffset() ?? standardOffset();
  return offset === undefined ? DateTime.now() : DateTime.now().setZone(FixedOffsetZone.instance(offset));
}

export function getCurrentMinutesOfWeek(): number {
  const { weekday, hour, minute } = getRouterMoment();
  // Luxon counts Sunday as 7.
  return (weekday % 7) * TotalMinutesOfDay + hour * 60 + minute;
}

/** The offset at the end of the router's time includes daylight saving. */
function clockOffset(): number | undefined {
  const [, sign, hours, minutes] = /([+-])(\d\d)(\d\d)$/.exec(getLocalTime.get("currentTime") ?? "") ?? [];
  return sign ? (sign === "-" ? -1 : 1) * (Number(hours) * 60 + Number(minutes)) : undefined;
}

function standardOffset(): number | undefined {
  const { supportedTimeZones, timeZoneID } = timeZoneModel.attributes;
  return supportedTimeZones?.find((zone) => zone.timeZoneID === timeZoneID)?.utcOffsetMinutes;
}
