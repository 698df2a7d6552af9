import { type Family, Refusal } from "../call";
import { routerTime, supportedTimeZones } from "../clock";

export const locale: Family = {
  "/locale/GetLocalTime": (router) => ({ currentTime: routerTime(router.settings.clock, router.now) }),
  "/locale/GetTimeSettings": (router) => ({
    ...router.settings.clock,
    supportedTimeZones,
    currentTime: routerTime(router.settings.clock, router.now),
  }),
  "/locale/SetTimeSettings": ({ settings }, { timeZoneID, autoAdjustForDST }) => {
    if (!supportedTimeZones.some((zone) => zone.timeZoneID === timeZoneID)) {
      throw new Refusal("ErrorUnsupportedTimeZone");
    }
    settings.clock = { timeZoneID, autoAdjustForDST };
  },
};
