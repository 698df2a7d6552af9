/*
 * Tells the router's local time and changes its time zone, which must be one of the supported
 * zones.
 */
import { engineOf } from "../../cloud/motion/engine";
import { type Family, Refusal } from "../call";
import { routerTime, supportedTimeZones } from "../clock";

export const locale: Family = {
  "/locale/GetLocalTime": (router) => ({ currentTime: routerTime(router.settings.clock, router.now) }),
  "/locale/GetTimeSettings": (router) => ({
    ...router.settings.clock,
    supportedTimeZones,
    currentTime: routerTime(router.settings.clock, router.now),
  }),
  "/locale/SetTimeSettings": (router, { timeZoneID, autoAdjustForDST }) => {
    if (!supportedTimeZones.some((zone) => zone.timeZoneID === timeZoneID)) {
      throw new Refusal("ErrorUnsupportedTimeZone");
    }
    // Compared before the settings are replaced, as afterwards both sides would be equal. A change
    // of the daylight saving flag alone does not restart the motion engine.
    const isNewZone = timeZoneID !== router.settings.clock.timeZoneID;
    router.settings.clock = { timeZoneID, autoAdjustForDST };
    if (isNewZone) engineOf(router)?.restart();
  },
};
