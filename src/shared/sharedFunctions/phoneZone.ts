import type { TimeZone } from "../../corvex-lib/corvex-vrex/actions/locale";
import { isDSTSupported, monthlyOffsets } from "./values";

/** A router names its zones, but not when their summer is. In these it is around the new year. */
const southernZones = ["AEST-10", "BRT3", "CLT4", "NZST-12"];

/** From here on a zone is no match. */
const farOff = 45;

/** Minutes between the clocks of the zone and of the phone, on the average of this year's months */
function distanceOf({ timeZoneID, utcOffsetMinutes, observesDST }: TimeZone): number {
  const distances = monthlyOffsets().map((west, month) => {
    const isSummer = (month > 2 && month < 10) !== southernZones.includes(timeZoneID);
    const offset = utcOffsetMinutes + (observesDST && isSummer ? 60 : 0);
    return Math.abs(offset + west);
  });
  return distances.reduce((sum, distance) => sum + distance) / 12;
}

/** The router's zone that is nearest to the phone's, ready to be saved; nothing when it lists none that is near. */
export function getLocalTZInfo(
  zones: readonly TimeZone[],
): { timeZoneID: string; autoAdjustForDST: boolean } | undefined {
  const [zone] = zones
    .filter((candidate) => distanceOf(candidate) < farOff)
    .sort((one, other) => distanceOf(one) - distanceOf(other));
  return zone && { timeZoneID: zone.timeZoneID, autoAdjustForDST: zone.observesDST && isDSTSupported() };
}
