import type { TimeZone } from "../../corvex-lib/corvex-vrex/actions/locale";
import { isDSTSupported } from "./values";

/** Minutes east of UTC with daylight saving off, as the router lists its zones */
function standardOffset(): number {
  const year = new Date().getFullYear();
  return -Math.max(...Array.from({ length: 12 }, (_, month) => new Date(year, month, 1).getTimezoneOffset()));
}

/** The router's zone that matches the phone's, ready to be saved; nothing when it lists none. */
export function getLocalTZInfo(
  zones: readonly TimeZone[],
): { timeZoneID: string; autoAdjustForDST: boolean } | undefined {
  const offset = standardOffset();
  const candidates = zones.filter(({ utcOffsetMinutes }) => utcOffsetMinutes === offset);
  const zone =
    candidates.length > 1
      ? candidates.find(({ observesDST }) => observesDST === isDSTSupported())
      : candidates[0];
  return zone && { timeZoneID: zone.timeZoneID, autoAdjustForDST: zone.observesDST };
}
