export type PortProtocol = "TCP" | "UDP" | "Both";

export interface SinglePortForwardingRule {
  isEnabled: boolean;
  description: string;
  protocol: PortProtocol;
  internalServerIPAddress: string;
  externalPort: number;
  internalPort: number;
}

export interface PortRangeForwardingRule {
  isEnabled: boolean;
  description: string;
  protocol: PortProtocol;
  internalServerIPAddress: string;
  firstExternalPort: number;
  lastExternalPort: number;
}

export interface PortRangeTriggeringRule {
  isEnabled: boolean;
  description: string;
  firstTriggerPort: number;
  lastTriggerPort: number;
  firstForwardedPort: number;
  lastForwardedPort: number;
}

export interface FirewallRules<Rule> {
  rules: Rule[];
  maxRules: number;
  maxDescriptionLength: number;
}

declare module "../actions" {
  interface VrexActions {
    "/firewall/GetSinglePortForwardingRules": Action<Empty, FirewallRules<SinglePortForwardingRule>>;
    /** A write replaces the whole list: a rule that is not in it no longer exists. */
    "/firewall/SetSinglePortForwardingRules": Action<{ rules: SinglePortForwardingRule[] }, Empty>;
    "/firewall/GetPortRangeForwardingRules": Action<Empty, FirewallRules<PortRangeForwardingRule>>;
    "/firewall/SetPortRangeForwardingRules": Action<{ rules: PortRangeForwardingRule[] }, Empty>;
    "/firewall/GetPortRangeTriggeringRules": Action<Empty, FirewallRules<PortRangeTriggeringRule>>;
    "/firewall/SetPortRangeTriggeringRules": Action<{ rules: PortRangeTriggeringRule[] }, Empty>;
  }
}
