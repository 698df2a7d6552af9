export type WanType =
  "DHCP" | "Static" | "PPPoE" | "PPTP" | "L2TP" | "Bridge" | "WirelessBridge" | "WirelessRepeater";
export type WanIPv6Type = "Automatic" | "PPPoE" | "Pass-through";
export type WanStatusName = "Connected" | "Connecting" | "DHCP" | "Disconnected";

export interface WanStatus {
  supportedWANTypes: WanType[];
  isDetectingWANType: boolean;
  /** The connection type in force */
  detectedWANType: WanType;
  wanStatus: WanStatusName;
  /** Only while there is a WAN address */
  wanConnection?: {
    wanType: WanType;
    ipAddress: string;
    networkPrefixLength: number;
    gateway: string;
    mtu: number;
    dhcpLeaseMinutes?: number;
    dnsServer1: string;
    dnsServer2?: string;
  };
  wanIPv6Status: WanStatusName;
  linkLocalIPv6Address: string;
  wanIPv6Connection?: { wanType: WanIPv6Type; networkInfo: { ipAddress: string } };
  macAddress: string;
  supportedIPv6WANTypes: WanIPv6Type[];
  /** The pairs that the router accepts together */
  supportedWANCombinations: { wanType: WanType; wanIPv6Type: WanIPv6Type }[];
  /** In wireless bridge mode: the band that leads to the main router */
  wirelessConnection?: { band: string };
}

export interface StaticSettings {
  ipAddress: string;
  subnetMask: string;
  gateway: string;
  dnsServer1: string;
  dnsServer2?: string;
  dnsServer3?: string;
}

/** Stay connected and redial, or connect when someone asks for a page. */
export interface ConnectionBehavior {
  behavior: "KeepAlive" | "ConnectOnDemand";
  maxIdleMinutes?: number;
  reconnectAfterSeconds?: number;
}

export interface PppoeSettings extends ConnectionBehavior {
  username: string;
  password: string;
  serviceName?: string;
}

export interface TunnelSettings extends ConnectionBehavior {
  server: string;
  username: string;
  password: string;
  useStaticSettings: boolean;
  staticSettings?: StaticSettings;
}

export interface BridgeSettings {
  staticSettings?: { staticIPAddress: string; subnetMask: string; gateway: string; dnsServer1: string };
}

export interface WanTaggingSettings {
  isEnabled: boolean;
  vlanTaggingSettings?: { vlanID: number };
  /** Read only, with `/router/Router10` */
  vlanLowerLimit?: number;
  vlanUpperLimit?: number;
}

/** The connection type, and the record of that type only. */
export interface WanSettings {
  wanType: WanType;
  /** 0 is automatic */
  mtu: number;
  staticSettings?: StaticSettings;
  pppoeSettings?: PppoeSettings;
  /** Of PPTP and L2TP */
  tpSettings?: TunnelSettings;
  bridgeSettings?: BridgeSettings;
  wanTaggingSettings?: WanTaggingSettings;
}

export interface DhcpReservation {
  macAddress: string;
  ipAddress: string;
  description: string;
}

export interface DhcpSettings {
  leaseMinutes: number;
  firstClientIPAddress: string;
  lastClientIPAddress: string;
  dnsServer1?: string;
  dnsServer2?: string;
  dnsServer3?: string;
  reservations: DhcpReservation[];
}

/** What a client may write; reservations are kept, added and removed through the same list. */
export interface LanSettingsRequest {
  ipAddress: string;
  networkPrefixLength: number;
  hostName: string;
  isDHCPEnabled: boolean;
  dhcpSettings?: DhcpSettings;
}

export interface LanSettings extends LanSettingsRequest {
  dhcpSettings: DhcpSettings;
  minNetworkPrefixLength: number;
  maxNetworkPrefixLength: number;
  minAllowedDHCPLeaseMinutes: number;
  maxAllowedDHCPLeaseMinutes: number;
  maxDHCPReservationDescriptionLength: number;
}

export interface IPv6Settings {
  wanType: WanIPv6Type;
  ipv6AutomaticSettings?: { isIPv6AutomaticEnabled: boolean };
  isIPv6AutomaticEnabled: boolean;
  duid: string;
}

export interface DhcpClientLease {
  macAddress: string;
  ipAddress: string;
  hostName: string;
  expiration: string;
}

declare module "../actions" {
  interface VrexActions {
    "/router/GetWANStatus": Action<Empty, WanStatus>;
    "/router/GetWANSettings": Action<Empty, WanSettings>;
    "/router/SetWANSettings": Action<WanSettings, Empty>;
    /** The router can come back at another address. */
    "/router/GetLANSettings": Action<Empty, LanSettings>;
    "/router/SetLANSettings": Action<LanSettingsRequest, Empty>;
    "/router/GetIPv6Settings": Action<Empty, IPv6Settings>;
    /** With `/router/Router5` the type and its record, else `isIPv6AutomaticEnabled` alone. */
    "/router/SetIPv6Settings": Action<Partial<Omit<IPv6Settings, "duid">>, Empty>;
    /** The address only while cloning is on. */
    "/router/GetMACAddressCloneSettings": Action<
      Empty,
      { isMACAddressCloneEnabled: boolean; macAddress?: string }
    >;
    "/router/SetMACAddressCloneSettings": Action<
      { isMACAddressCloneEnabled: boolean; macAddress?: string },
      Empty
    >;
    "/router/GetDHCPClientLeases": Action<Empty, { leases: DhcpClientLease[] }>;
    "/router/RenewDHCPWANLease": Action<Empty, Empty>;
    "/router/RenewDHCPIPv6WANLease": Action<Empty, Empty>;
  }
}
