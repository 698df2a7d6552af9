import * as v from "valibot";
import type { Infer } from "../../../runtime/schema";
import { type ActionsOf, read, write } from "../family";

/**
 * A week: each day has 48 characters, one for each half hour from midnight by the router's clock,
 * "1" allowed and "0" blocked.
 */
export const WanSchedule = v.object({
  sunday: v.string(),
  monday: v.string(),
  tuesday: v.string(),
  wednesday: v.string(),
  thursday: v.string(),
  friday: v.string(),
  saturday: v.string(),
});
export type WanSchedule = Infer<typeof WanSchedule>;

export const ParentalControlRule = v.object({
  isEnabled: v.boolean(),
  description: v.string(),
  macAddresses: v.array(v.string()),
  wanSchedule: WanSchedule,
  blockedURLs: v.array(v.string()),
});
export type ParentalControlRule = Infer<typeof ParentalControlRule>;

export const SetParentalControlRequest = v.object({
  isParentalControlEnabled: v.boolean(),
  rules: v.array(ParentalControlRule),
});
export type SetParentalControlRequest = Infer<typeof SetParentalControlRequest>;

export const ParentalControlLimits = v.object({
  maxRuleDescriptionLength: v.optional(v.number()),
  maxRuleMACAddresses: v.number(),
  maxRuleBlockedURLLength: v.number(),
  maxRuleBlockedURLs: v.number(),
  maxRules: v.number(),
});
export type ParentalControlLimits = Infer<typeof ParentalControlLimits>;

export const ParentalControlSettings = v.object({
  ...SetParentalControlRequest.entries,
  ...ParentalControlLimits.entries,
});
export type ParentalControlSettings = Infer<typeof ParentalControlSettings>;

export const actions = {
  "/parentalcontrol/GetParentalControlSettings": read(ParentalControlSettings),
  "/parentalcontrol/SetParentalControlSettings": write<SetParentalControlRequest>(),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
