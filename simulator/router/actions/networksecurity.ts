/*
 * Reads and changes the network security settings in the shape that fits the version of the
 * service. The settings hold the old and the new switches side by side, and the get action removes
 * those that the offered version does not know. A change is checked against the limits and for
 * valid schedules before it is merged.
 */
import type { NetworkSecuritySettings } from "../../../src/corvex-lib/corvex-vrex/actions/networksecurity";
import { type Family, Refusal } from "../call";
import { fromProfile, refuseBeyondLimits } from "../rules";
import { isWeek } from "./parentalcontrol";

/** One switch for everything became three with the third version of the service. */
const oldSwitch: (keyof NetworkSecuritySettings)[] = ["isNetworkSecurityEnabled"];
const newSwitches: (keyof NetworkSecuritySettings)[] = [
  "isThreatDetectionEnabled",
  "isMaliciousWebsiteDetectionEnabled",
  "isParentalControlEnabled",
];

export const networksecurity: Family = {
  "/networksecurity/GetNetworkSecuritySettings": ({ settings, services }) => {
    // A copy, because the loop below deletes fields that the stored settings must keep.
    const answer = { ...settings.networkSecurity };
    const isNew = services.offers("/networksecurity/NetworkSecurity3");
    for (const name of isNew ? oldSwitch : newSwitches) delete answer[name];
    return answer;
  },
  "/networksecurity/SetNetworkSecuritySettings": ({ settings: { networkSecurity } }, request) => {
    const { deviceSpecificProfiles } = request.engineConfigs.profiles;
    refuseBeyondLimits(deviceSpecificProfiles.map(fromProfile), networkSecurity);
    const weeks = deviceSpecificProfiles.flatMap(({ internetBlockSchedule }) => internetBlockSchedule ?? []);
    // Profiles without a block schedule contribute no week, so they pass this check.
    if (!weeks.every(isWeek)) throw new Refusal("ErrorInvalidSchedule");
    // Merged into the existing object, so fields that the request lacks stay as they were.
    Object.assign(networkSecurity, request);
  },
  "/networksecurity/GetThreatSignatureStatus": () => ({ signatureDate: "2026-09-30T00:00:00Z" }),
};
