import type { ParentalControlLimits, WanSchedule } from "./parentalcontrol";

export interface GlobalProfile {
  description: string;
  urlWhiteBlackList: { blackList: string[]; whiteList: string[] };
  urlBlockedCategoryIDs: number[];
}

export interface DeviceProfile extends GlobalProfile {
  macAddresses: string[];
  /** Absent when nothing is blocked; as in `WanSchedule`, "0" blocks a half hour */
  internetBlockSchedule?: WanSchedule;
}

export interface EngineConfigs {
  profiles: { deviceSpecificProfiles: DeviceProfile[]; globalProfile?: GlobalProfile };
}

export interface SetNetworkSecurityRequest {
  engineConfigs: EngineConfigs;
  /** Before `/networksecurity/NetworkSecurity3` */
  isNetworkSecurityEnabled?: boolean;
  /** From `/networksecurity/NetworkSecurity3` on, the next three instead */
  isThreatDetectionEnabled?: boolean;
  isMaliciousWebsiteDetectionEnabled?: boolean;
  isParentalControlEnabled?: boolean;
}

export interface ContentCategory {
  categoryID: number;
}

export interface NetworkSecuritySettings extends SetNetworkSecurityRequest, ParentalControlLimits {
  /** A site takes two entries: itself and its subdomains. */
  maxTotalAllowedURLs: number;
  predefinedFilters: { filterName: string; urlBlockedCategoryIDs: number[] }[];
  supportedCategories: ContentCategory[];
}

declare module "../actions" {
  interface VrexActions {
    "/networksecurity/GetNetworkSecuritySettings": Action<Empty, NetworkSecuritySettings>;
    "/networksecurity/SetNetworkSecuritySettings": Action<SetNetworkSecurityRequest, Empty>;
    "/networksecurity/GetThreatSignatureStatus": Action<Empty, { signatureDate: string }>;
  }
}
