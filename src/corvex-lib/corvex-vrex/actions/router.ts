import * as v from "valibot";
import { type Infer, lenientArray, oneOf } from "../../../runtime/schema";
import type { Empty } from "../actions";
import { type ActionsOf, type Declaration, read, write } from "../family";

export type WanType =
  "DHCP" | "Static" | "PPPoE" | "PPTP" | "L2TP" | "Bridge" | "WirelessBridge" | "WirelessRepeater";
export type WanIPv6Type = "Automatic" | "PPPoE" | "Pass-through";
export type WanStatusName = "Connected" | "Connecting" | "DHCP" | "Disconnected";

export const WanStatus = v.object({
  supportedWANTypes: v.optional(v.array(oneOf<WanType>())),
  isDetectingWANType: v.optional(v.boolean()),
  /** The connection type in force */
  detectedWANType: v.optional(oneOf<WanType>()),
  wanStatus: oneOf<WanStatusName>(),
  /** Only while there is a WAN address */
  wanConnection: v.optional(v.object({ ipAddress: v.optional(v.string()) })),
  wanIPv6Status: v.optional(oneOf<WanStatusName>()),
  linkLocalIPv6Address: v.optional(v.string()),
  /** A router that passes IPv6 through has no address of its own. */
  wanIPv6Connection: v.optional(
    v.object({ networkInfo: v.optional(v.object({ ipAddress: v.optional(v.string()) })) }),
  ),
  macAddress: v.optional(v.string()),
  supportedIPv6WANTypes: v.optional(v.array(oneOf<WanIPv6Type>())),
  /** The pairs that the router accepts together */
  supportedWANCombinations: lenientArray(
    v.object({ wanType: oneOf<WanType>(), wanIPv6Type: oneOf<WanIPv6Type>() }),
  ),
  /** In wireless bridge mode: the band that leads to the main router */
  wirelessConnection: v.optional(v.object({ band: v.optional(v.string()) })),
});
export type WanStatus = Infer<typeof WanStatus>;

export const StaticSettings = v.object({
  ipAddress: v.string(),
  subnetMask: v.string(),
  gateway: v.string(),
  dnsServer1: v.optional(v.string()),
  dnsServer2: v.optional(v.string()),
  dnsServer3: v.optional(v.string()),
});
export type StaticSettings = Infer<typeof StaticSettings>;

/** Stay connected and redial, or connect when someone asks for a page. */
export const ConnectionBehavior = v.object({
  behavior: v.optional(oneOf<"KeepAlive" | "ConnectOnDemand">()),
  maxIdleMinutes: v.optional(v.number()),
  reconnectAfterSeconds: v.optional(v.number()),
});
export type ConnectionBehavior = Infer<typeof ConnectionBehavior>;

export const PppoeSettings = v.object({
  ...ConnectionBehavior.entries,
  username: v.optional(v.string()),
  password: v.optional(v.string()),
  serviceName: v.optional(v.string()),
});
export type PppoeSettings = Infer<typeof PppoeSettings>;

export const TunnelSettings = v.object({
  ...ConnectionBehavior.entries,
  server: v.string(),
  username: v.optional(v.string()),
  password: v.optional(v.string()),
  useStaticSettings: v.optional(v.boolean()),
  staticSettings: v.optional(StaticSettings),
});
export type TunnelSettings = Infer<typeof TunnelSettings>;

export const BridgeSettings = v.object({
  staticSettings: v.optional(
    v.object({
      staticIPAddress: v.string(),
      subnetMask: v.string(),
      gateway: v.string(),
      dnsServer1: v.optional(v.string()),
    }),
  ),
});
export type BridgeSettings = Infer<typeof BridgeSettings>;

export const WanTaggingSettings = v.object({
  isEnabled: v.boolean(),
  vlanTaggingSettings: v.optional(v.object({ vlanID: v.optional(v.number()) })),
  /** Read only, with `/router/Router10` */
  vlanLowerLimit: v.optional(v.number()),
  vlanUpperLimit: v.optional(v.number()),
});
export type WanTaggingSettings = Infer<typeof WanTaggingSettings>;

/** The connection type, and the record of that type only. */
export const WanSettings = v.object({
  wanType: oneOf<WanType>(),
  /** 0 is automatic */
  mtu: v.optional(v.number()),
  staticSettings: v.optional(StaticSettings),
  pppoeSettings: v.optional(PppoeSettings),
  /** Of PPTP and L2TP */
  tpSettings: v.optional(TunnelSettings),
  bridgeSettings: v.optional(BridgeSettings),
  wanTaggingSettings: v.optional(WanTaggingSettings),
});
export type WanSettings = Infer<typeof WanSettings>;

export const DhcpReservation = v.object({
  macAddress: v.string(),
  ipAddress: v.string(),
  description: v.optional(v.string()),
});
export type DhcpReservation = Infer<typeof DhcpReservation>;

export const DhcpSettings = v.object({
  leaseMinutes: v.number(),
  firstClientIPAddress: v.string(),
  lastClientIPAddress: v.string(),
  dnsServer1: v.optional(v.string()),
  dnsServer2: v.optional(v.string()),
  dnsServer3: v.optional(v.string()),
  reservations: v.array(DhcpReservation),
});
export type DhcpSettings = Infer<typeof DhcpSettings>;

/** What a client may write; reservations are kept, added and removed through the same list. */
export const LanSettingsRequest = v.object({
  ipAddress: v.string(),
  networkPrefixLength: v.number(),
  hostName: v.string(),
  isDHCPEnabled: v.boolean(),
  dhcpSettings: v.optional(DhcpSettings),
});
export type LanSettingsRequest = Infer<typeof LanSettingsRequest>;

export const LanSettings = v.object({
  ...LanSettingsRequest.entries,
  dhcpSettings: DhcpSettings,
  minNetworkPrefixLength: v.optional(v.number()),
  maxNetworkPrefixLength: v.optional(v.number()),
  minAllowedDHCPLeaseMinutes: v.optional(v.number()),
  maxAllowedDHCPLeaseMinutes: v.optional(v.number()),
  maxDHCPReservationDescriptionLength: v.optional(v.number()),
});
export type LanSettings = Infer<typeof LanSettings>;

export const IPv6Settings = v.object({
  /** Only with `/router/Router5` */
  wanType: v.optional(oneOf<WanIPv6Type>()),
  ipv6AutomaticSettings: v.optional(v.object({ isIPv6AutomaticEnabled: v.optional(v.boolean()) })),
  isIPv6AutomaticEnabled: v.optional(v.boolean()),
  duid: v.optional(v.string()),
});
export type IPv6Settings = Infer<typeof IPv6Settings>;

/** The app never asks for them, so nothing checks them. */
interface DhcpClientLease {
  macAddress: string;
  ipAddress: string;
  hostName: string;
  expiration?: string;
}

export const actions = {
  "/router/GetWANStatus": read(WanStatus),
  "/router/GetWANSettings": read(WanSettings),
  "/router/SetWANSettings": write<WanSettings>(),
  /** The router can come back at another address. */
  "/router/GetLANSettings": read(LanSettings),
  "/router/SetLANSettings": write<LanSettingsRequest>(),
  "/router/GetIPv6Settings": read(IPv6Settings),
  /** With `/router/Router5` the type and its record, else `isIPv6AutomaticEnabled` alone. */
  "/router/SetIPv6Settings": write<Partial<Omit<IPv6Settings, "duid">>>(),
  /** The address only while cloning is on. */
  "/router/GetMACAddressCloneSettings": read({
    isMACAddressCloneEnabled: v.optional(v.boolean()),
    macAddress: v.optional(v.string()),
  }),
  "/router/SetMACAddressCloneSettings": write<{ isMACAddressCloneEnabled: boolean; macAddress?: string }>(),
  "/router/GetDHCPClientLeases": {} as Declaration<Empty, { leases: DhcpClientLease[] }>,
  "/router/RenewDHCPWANLease": write(),
  "/router/RenewDHCPIPv6WANLease": write(),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
