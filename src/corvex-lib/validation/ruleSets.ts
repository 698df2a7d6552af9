/*
 * Gathers the named rule sets that fields refer to. Those in `ruleSet` are plain objects, while
 * those in `ruleSetInterop` are functions that take a marker, which `parameterOf` later swaps for
 * the model's attributes. The order of keys matters: after the first failure, only rules marked
 * "always" are still run. The spreads come last, so a name that they share with an entry above
 * would replace it.
 */
import { accountRuleSet, accountRuleSetInterop } from "./account";
import { featureRuleSet, featureRuleSetInterop } from "./featureRuleSets";
import type { AttributesMarker } from "./rule";
import type { RuleSet } from "./rules";

/** Rules with fixed parameters, in the order in which they are checked. */
export const ruleSet = {
  /** For signing in: a password that was set under older rules is good enough. */
  adminPassword: { required: true, maxLength: 64 },
  ipAddress: { ipAddress: true },
  ipAddressRequired: { required: true, ipAddress: true },
  subnetMask: { subnetMask: true },
  subnetMaskRequired: { required: true, subnetMask: true },
  pppoeUsername: { required: true, maxLength: 255 },
  pppoePassword: { required: true, maxLength: 255 },
  maxIdleMinutes: { required: true, integer: true, dynamicRange: [1, 9999] },
  reconnectAfterSeconds: { required: true, integer: true, dynamicRange: [20, 180] },
  applicationName: { required: true, maxLength: 63 },
  vlanID: { maxLength: 4, integer: true, dynamicRange: [1, 4094] },
  ...accountRuleSet,
  ...featureRuleSet,
} satisfies Record<string, RuleSet>;

/** Rules that look at the other attributes too. */
export const ruleSetInterop = {
  adminPassword: (): RuleSet => ({
    hasUpperAndLowerCase: true,
    hasAtLeastOneNumber: true,
    minLength: 10,
    hasPasswordSpecialCharacter: true,
    maxLength: 64,
  }),
  mtu: (param) => ({ required: true, integer: true, mtuValid: param }),
  // The general address rule stands first, so a malformed address is told as such and not as one
  // outside the private networks.
  lanSettingsIpAddress: (param) => ({ required: true, ipAddress: true, privateAddress: param }),
  ipAddressLocal: (param) => ({ required: true, ipAddress: true, localClientAddress: param }),
  // `clientCount` compares size only and would let 2.5 through, so it relies on `integer` beside
  // it.
  maxUsers: (param) => ({ required: true, integer: true, clientCount: param }),
  leaseTime: (param) => ({ required: true, integer: true, leaseMinutes: param }),
  ...accountRuleSetInterop,
  ...featureRuleSetInterop,
} satisfies Record<string, (param: AttributesMarker) => RuleSet>;
