/*
 * Describes the router's three kinds of port rules and the actions that read and replace their
 * lists. Each rule schema serves twice: wrapped with the router's limits it checks what a read
 * returns, and its inferred type shapes the matching write. The limits come only with the read, so
 * a caller has to load a list before it can tell whether another rule fits.
 */
import * as v from "valibot";
import { type Infer, oneOf, type Schema } from "../../../runtime/schema";
import { type ActionsOf, read, write } from "../family";

export type PortProtocol = "TCP" | "UDP" | "Both";

export const SinglePortForwardingRule = v.object({
  isEnabled: v.boolean(),
  description: v.string(),
  protocol: oneOf<PortProtocol>(),
  internalServerIPAddress: v.string(),
  externalPort: v.number(),
  internalPort: v.number(),
});
export type SinglePortForwardingRule = Infer<typeof SinglePortForwardingRule>;

/**
 * Unlike a single port rule, this one has no internal port, only the external range.
 */
export const PortRangeForwardingRule = v.object({
  isEnabled: v.boolean(),
  description: v.string(),
  protocol: oneOf<PortProtocol>(),
  internalServerIPAddress: v.string(),
  firstExternalPort: v.number(),
  lastExternalPort: v.number(),
});
export type PortRangeForwardingRule = Infer<typeof PortRangeForwardingRule>;

export const PortRangeTriggeringRule = v.object({
  isEnabled: v.boolean(),
  description: v.string(),
  firstTriggerPort: v.number(),
  lastTriggerPort: v.number(),
  firstForwardedPort: v.number(),
  lastForwardedPort: v.number(),
});
export type PortRangeTriggeringRule = Infer<typeof PortRangeTriggeringRule>;

/**
 * `maxRules` is required, while `maxDescriptionLength` may be missing and needs a fallback.
 */
const rulesOf = <Rule extends Schema>(rule: Rule) =>
  v.object({ rules: v.array(rule), maxRules: v.number(), maxDescriptionLength: v.optional(v.number()) });
/**
 * Gives the read output for a rule type alone, so callers need not name its schema.
 */
export type FirewallRules<Rule> = Infer<ReturnType<typeof rulesOf<Schema<Rule>>>>;

export const actions = {
  "/firewall/GetSinglePortForwardingRules": read(rulesOf(SinglePortForwardingRule)),
  /** A write replaces the whole list: a rule that is not in it no longer exists. */
  "/firewall/SetSinglePortForwardingRules": write<{ rules: SinglePortForwardingRule[] }>(),
  "/firewall/GetPortRangeForwardingRules": read(rulesOf(PortRangeForwardingRule)),
  "/firewall/SetPortRangeForwardingRules": write<{ rules: PortRangeForwardingRule[] }>(),
  "/firewall/GetPortRangeTriggeringRules": read(rulesOf(PortRangeTriggeringRule)),
  "/firewall/SetPortRangeTriggeringRules": write<{ rules: PortRangeTriggeringRule[] }>(),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
