import type { TimeZone } from "../../corvex-lib/corvex-vrex/actions/locale";
import { isDSTSupported } from "./values";

/** A router names its zones, but not when their summer is. In these it is around the new year. */
const southernZones = ["AEST-10", "BRT3", "CLT4", "NZST-12"];

/** Minutes east of UTC with daylight saving off, as the router lists its zones */
function standardOffset(): number {
  const year = new Date().getFullYear();
  return -Math.max(...Array.from({ length: 12 }, (_, month) => new Date(year, month, 1).getTimezoneOffset()));
}

const isInSouth = () => -new Date(new Date().getFullYear(), 0, 1).getTimezoneOffset() > standardOffset();

/** The router's zone that matches the phone's, ready to be saved; nothing when it lists none. */
export function getLocalTZInfo(
  zones: readonly TimeZone[],
): { timeZoneID: string; autoAdjustForDST: boolean } | undefined {
  const offset = standardOffset();
  const sameOffset = zones.filter(({ utcOffsetMinutes }) => utcOffsetMinutes === offset);
  const candidates =
    sameOffset.length > 1
      ? sameOffset.filter(({ observesDST }) => observesDST === isDSTSupported())
      : sameOffset;
  const hasSameSummer = ({ timeZoneID }: TimeZone) => southernZones.includes(timeZoneID) === isInSouth();
  const zone = candidates.find(hasSameSummer) ?? candidates[0];
  return zone && { timeZoneID: zone.timeZoneID, autoAdjustForDST: zone.observesDST };
}
