import * as v from "valibot";
import { type Infer, lenientArray } from "../../../runtime/schema";
import { type ActionsOf, read, write } from "../family";
import { ParentalControlLimits, WanSchedule } from "./parentalcontrol";

export const GlobalProfile = v.object({
  description: v.string(),
  urlWhiteBlackList: v.object({ blackList: v.array(v.string()), whiteList: v.array(v.string()) }),
  urlBlockedCategoryIDs: v.array(v.number()),
});
export type GlobalProfile = Infer<typeof GlobalProfile>;

export const DeviceProfile = v.object({
  ...GlobalProfile.entries,
  macAddresses: v.array(v.string()),
  /** Absent when nothing is blocked; as in `WanSchedule`, "0" blocks a half hour */
  internetBlockSchedule: v.optional(WanSchedule),
});
export type DeviceProfile = Infer<typeof DeviceProfile>;

export const EngineConfigs = v.object({
  profiles: v.object({
    deviceSpecificProfiles: v.array(DeviceProfile),
    globalProfile: v.optional(GlobalProfile),
  }),
});
export type EngineConfigs = Infer<typeof EngineConfigs>;

export const SetNetworkSecurityRequest = v.object({
  engineConfigs: EngineConfigs,
  /** Before `/networksecurity/NetworkSecurity3` */
  isNetworkSecurityEnabled: v.optional(v.boolean()),
  /** From `/networksecurity/NetworkSecurity3` on, the next three instead */
  isThreatDetectionEnabled: v.optional(v.boolean()),
  isMaliciousWebsiteDetectionEnabled: v.optional(v.boolean()),
  isParentalControlEnabled: v.optional(v.boolean()),
});
export type SetNetworkSecurityRequest = Infer<typeof SetNetworkSecurityRequest>;

export const ContentCategory = v.object({ categoryID: v.number() });
export type ContentCategory = Infer<typeof ContentCategory>;

export const NetworkSecuritySettings = v.object({
  ...SetNetworkSecurityRequest.entries,
  ...ParentalControlLimits.entries,
  engineConfigs: v.optional(EngineConfigs),
  /** A site takes two entries: itself and its subdomains. */
  maxTotalAllowedURLs: v.optional(v.number()),
  predefinedFilters: v.optional(
    lenientArray(v.object({ filterName: v.string(), urlBlockedCategoryIDs: v.array(v.number()) })),
  ),
  supportedCategories: v.optional(lenientArray(ContentCategory)),
});
export type NetworkSecuritySettings = Infer<typeof NetworkSecuritySettings>;

export const actions = {
  "/networksecurity/GetNetworkSecuritySettings": read(NetworkSecuritySettings),
  "/networksecurity/SetNetworkSecuritySettings": write<SetNetworkSecurityRequest>(),
  "/networksecurity/GetThreatSignatureStatus": read({ signatureDate: v.optional(v.string()) }),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
