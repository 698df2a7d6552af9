import type { PortProtocol } from "./firewall";

export interface QosDeviceRule {
  macAddress: string;
  priority: string;
  trafficType: string;
  description: string;
}

export interface QosApplicationRule {
  portRanges: { protocol: PortProtocol; firstPort: number; lastPort: number }[];
  trafficType: string;
  description: string;
}

export interface SetQosRequest {
  isQoSEnabled: boolean;
  isQoSAutoPrioritizingEnabled: boolean;
  upstreamBandwidthbps: number;
  downstreamBandwidthbps: number;
  deviceRules: QosDeviceRule[];
  applicationRules: QosApplicationRule[];
}

export interface QosSettings extends SetQosRequest {
  maxDeviceRules: number;
  maxApplicationRules: number;
  maxPrioritizedDevices: number;
  maxDescriptionLength: number;
  maxPortRanges: number;
}

/** The same actions on a router that lists `/gamingprioritization/GamingPrioritization`, both ways. */
export interface GamingPrioritizationSettings {
  isEnabled: boolean;
  macAddresses: string[];
}

declare module "../actions" {
  interface VrexActions {
    "/qos/GetQoSSettings": Action<Empty, QosSettings | GamingPrioritizationSettings>;
    "/qos/SetQoSSettings": Action<SetQosRequest | GamingPrioritizationSettings, Empty>;
  }
}
