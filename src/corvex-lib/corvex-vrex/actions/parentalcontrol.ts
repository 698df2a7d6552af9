/**
 * A week: each day has 48 characters, one for each half hour from midnight by the router's clock,
 * "1" allowed and "0" blocked.
 */
export interface WanSchedule {
  sunday: string;
  monday: string;
  tuesday: string;
  wednesday: string;
  thursday: string;
  friday: string;
  saturday: string;
}

export interface ParentalControlRule {
  isEnabled: boolean;
  description: string;
  macAddresses: string[];
  wanSchedule: WanSchedule;
  blockedURLs: string[];
}

export interface SetParentalControlRequest {
  isParentalControlEnabled: boolean;
  rules: ParentalControlRule[];
}

export interface ParentalControlLimits {
  maxRuleDescriptionLength: number;
  maxRuleMACAddresses: number;
  maxRuleBlockedURLLength: number;
  maxRuleBlockedURLs: number;
  maxRules: number;
}

export interface ParentalControlSettings extends SetParentalControlRequest, ParentalControlLimits {}

declare module "../actions" {
  interface VrexActions {
    "/parentalcontrol/GetParentalControlSettings": Action<Empty, ParentalControlSettings>;
    "/parentalcontrol/SetParentalControlSettings": Action<SetParentalControlRequest, Empty>;
  }
}
