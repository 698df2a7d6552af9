/*
 * Answers for the router's internet line, its home network, IPv6 and the cloned MAC address. Reads
 * are put together from the stored settings and the state of the line. Writes check the request
 * first and store afterwards, so a refusal leaves the settings alone, and then note on the call
 * what the change interrupts. The WAN type ties the parts together: it decides which record is
 * kept, which IPv6 types fit and whether a lease can be renewed.
 */
import type {
  DhcpSettings,
  LanSettingsRequest,
  WanIPv6Type,
  WanSettings,
  WanStatus,
  WanType,
} from "../../../src/corvex-lib/corvex-vrex/actions/router";
import { isAddress, isInSubnet, subnetStart, toAddress } from "../addresses";
import { type Family, Refusal } from "../call";
import type { Router } from "../router";

const wanTypes: WanType[] = ["DHCP", "Static", "PPPoE", "PPTP", "L2TP", "Bridge"];
/**
 * Six WAN types with Automatic, plus PPPoE on PPPoE and Pass-through on DHCP, make eight
 * combinations below.
 */
const ipv6Types: WanIPv6Type[] = ["Automatic", "PPPoE", "Pass-through"];

/** IPv6 over PPPoE needs PPPoE below it, passing it through needs DHCP; automatic goes with everything. */
const combinations = wanTypes.flatMap((wanType) =>
  ipv6Types
    .filter((type) => type === "Automatic" || { PPPoE: "PPPoE", "Pass-through": "DHCP" }[type] === wanType)
    .map((wanIPv6Type) => ({ wanType, wanIPv6Type })),
);

const lineAddress = "198.51.100.24";

function wanStatus({ settings, line, ipv4Line, modem }: Router): WanStatus {
  const { wanType, mtu = 0, staticSettings } = settings.wan;
  // Addresses entered for a static line win over the built-in ones. This is built even when the
  // line is down, and left out of the answer then.
  const wanConnection = {
    wanType,
    ipAddress: staticSettings?.ipAddress ?? lineAddress,
    networkPrefixLength: 24,
    gateway: staticSettings?.gateway ?? "198.51.100.1",
    mtu,
    ...(wanType === "DHCP" && { dhcpLeaseMinutes: 1440 }),
    dnsServer1: staticSettings?.dnsServer1 ?? "198.51.100.1",
  };
  const wanIPv6Connection = {
    wanType: settings.ipv6.wanType,
    // What is passed through belongs to the devices.
    ...(settings.ipv6.wanType !== "Pass-through" && { networkInfo: { ipAddress: "2001:db8:51:100::24" } }),
  };
  // The IPv4 part follows ipv4Line and the IPv6 part follows line, so one can be reported without
  // the other.
  return {
    supportedWANTypes: wanTypes,
    isDetectingWANType: false,
    detectedWANType: modem.detectedType(settings.wan),
    wanStatus: ipv4Line,
    ...(ipv4Line === "Connected" && { wanConnection }),
    ...(line === "Connected" && { wanIPv6Connection }),
    wanIPv6Status: line,
    linkLocalIPv6Address: "fe80::72b3:d5ff:fe30:110",
    macAddress: settings.macClone.macAddress ?? "70:B3:D5:30:01:10",
    supportedIPv6WANTypes: ipv6Types,
    supportedWANCombinations: combinations,
  };
}

/** Which record belongs to a connection type; the router keeps no other. */
const recordOf: Partial<Record<WanType, keyof WanSettings>> = {
  Static: "staticSettings",
  PPPoE: "pppoeSettings",
  PPTP: "tpSettings",
  L2TP: "tpSettings",
  Bridge: "bridgeSettings",
};

/**
 * Every refusal comes before the one assignment at the end. When several things are wrong, the
 * first check decides which error the caller sees.
 */
function setWan({ settings, services }: Router, request: WanSettings): void {
  const knowsVlans = services.offers("/router/Router8");
  if (request.wanTaggingSettings && !knowsVlans) throw new Refusal("_ErrorInvalidInput");
  // Bridge is refused on a router that offers the nodes services but not Router9; without the
  // nodes services it passes.
  const needsNewerFirmware = services.offers("/nodes/") && !services.offers("/router/Router9");
  if (request.wanType === "Bridge" && needsNewerFirmware) throw new Refusal("ErrorUnsupportedWANType");
  const record = recordOf[request.wanType];
  // DHCP has no record to miss, and Bridge may come without its own. Static, PPPoE, PPTP and L2TP
  // are refused without theirs.
  if (record && record !== "bridgeSettings" && !request[record]) throw new Refusal("ErrorMissingWANSettings");
  const { staticSettings } = request;
  if (request.wanType === "Static" && staticSettings) {
    if (!isAddress(staticSettings.ipAddress)) throw new Refusal("ErrorInvalidIPAddress");
    if (!isAddress(staticSettings.gateway)) throw new Refusal("ErrorInvalidGateway");
  }
  // Replaces the whole object, so the record of the former type is lost: going from PPPoE to DHCP
  // drops pppoeSettings. Where VLANs are known, tagging is always written, as disabled if the
  // request does not mention it.
  settings.wan = {
    wanType: request.wanType,
    mtu: request.mtu,
    ...(record && request[record] && { [record]: request[record] }),
    ...(knowsVlans && {
      wanTaggingSettings: {
        isEnabled: request.wanTaggingSettings?.isEnabled ?? false,
        ...(request.wanTaggingSettings?.vlanTaggingSettings && {
          vlanTaggingSettings: request.wanTaggingSettings.vlanTaggingSettings,
        }),
      },
    }),
  };
}

/** Newer routers tell which VLANs they know. */
function wanSettings({ settings: { wan }, services }: Router): WanSettings {
  const { wanTaggingSettings, ...untagged } = wan;
  // Without Router8 the tagging is hidden, with Router8 alone it is shown as stored, and from
  // Router10 on the limits are added.
  if (!services.offers("/router/Router8")) return untagged;
  if (!wanTaggingSettings || !services.offers("/router/Router10")) return wan;
  // The limits go into a copy for the answer and never into the stored settings.
  return { ...wan, wanTaggingSettings: { ...wanTaggingSettings, vlanLowerLimit: 5, vlanUpperLimit: 4094 } };
}

/**
 * A missing server still takes its place, so that the position in the list matches the number in
 * the field's name.
 */
const dnsServersOf = ({ dnsServer1 = "", dnsServer2 = "", dnsServer3 = "" }: DhcpSettings) => [
  dnsServer1,
  dnsServer2,
  dnsServer3,
];

/** Refuses what would leave the home without a working network. */
function checkLan(request: LanSettingsRequest, { settings: { lan } }: Router): void {
  const { ipAddress, networkPrefixLength, dhcpSettings } = request;
  if (!isAddress(ipAddress)) throw new Refusal("ErrorInvalidIPAddress");
  // The stored limits count; 16 and 30 stand in where the settings have none.
  const { minNetworkPrefixLength: shortest = 16, maxNetworkPrefixLength: longest = 30 } = lan;
  if (networkPrefixLength < shortest || networkPrefixLength > longest) {
    throw new Refusal("ErrorInvalidNetworkPrefixLength");
  }
  // A request without DHCP settings keeps the present ones, and those are not checked against the
  // new subnet.
  if (!dhcpSettings) return;
  // Malformed text does not belong either, as isInSubnet tests the form of the address too.
  const belongs = (address: string) => isInSubnet(address, ipAddress, networkPrefixLength);
  if (!belongs(dhcpSettings.firstClientIPAddress)) throw new Refusal("ErrorInvalidFirstClientIPAddress");
  if (!belongs(dhcpSettings.lastClientIPAddress)) throw new Refusal("ErrorInvalidLastClientIPAddress");
  const first = subnetStart(ipAddress, networkPrefixLength);
  const reserved = [first, first + 2 ** (32 - networkPrefixLength) - 1].map(toAddress);
  for (const [index, server] of dnsServersOf(dhcpSettings).entries()) {
    if (reserved.includes(server)) throw new Refusal(`ErrorInvalidDNSServer${index + 1}`);
  }
  const { reservations } = dhcpSettings;
  const taken = reservations.flatMap((reservation) => [reservation.macAddress, reservation.ipAddress]);
  // The set drops repeats. Two reservations give four values, five with the router's own address;
  // fewer than five different ones means that something is used twice.
  if (new Set([...taken, ipAddress]).size <= taken.length) throw new Refusal("ErrorReservationsOverlap");
  for (const { description = "" } of reservations) {
    // A description that is missing or consists of spaces is refused.
    if (!description.trim()) throw new Refusal("ErrorReservationDescriptionInvalid");
    if (description.length > (lan.maxDHCPReservationDescriptionLength ?? 32)) {
      throw new Refusal("ErrorReservationDescriptionTooLong");
    }
  }
}

export const router: Family = {
  "/router/GetWANStatus": wanStatus,
  "/router/GetWANSettings": wanSettings,
  "/router/SetWANSettings": (router, request, call) => {
    // Must be read before setWan, which replaces the WAN settings.
    const wasBridge = router.settings.wan.wanType === "Bridge";
    setWan(router, request);
    // True when bridge mode is entered or left, not when it stays as it was.
    const changesBridge = wasBridge !== (request.wanType === "Bridge");
    if (changesBridge || router.restartsWifiWithLine) call.interrupts("WirelessInterruption");
    call.interrupts("WANInterruption");
  },

  "/router/GetLANSettings": ({ settings }) => settings.lan,
  "/router/SetLANSettings": (router, request, call) => {
    checkLan(request, router);
    const { lan } = router.settings;
    const { ipAddress, networkPrefixLength, hostName, isDHCPEnabled, dhcpSettings } = request;
    // Both comparisons need the old values, so they come before the assignment that overwrites
    // them.
    const moves = ipAddress !== lan.ipAddress || networkPrefixLength !== lan.networkPrefixLength;
    // Each list becomes one text joined by commas, so a change of order counts as new too.
    const hasNewDns = dhcpSettings && `${dnsServersOf(dhcpSettings)}` !== `${dnsServersOf(lan.dhcpSettings)}`;
    Object.assign(lan, { ipAddress, networkPrefixLength, hostName, isDHCPEnabled });
    if (dhcpSettings) lan.dhcpSettings = dhcpSettings;
    call.interrupts("DHCPRestart");
    // DHCP restarts after every accepted change, but Wi-Fi is interrupted just for a new address,
    // prefix or DNS server.
    if (moves || hasNewDns) call.interrupts("WirelessInterruption");
  },
  "/router/GetDHCPClientLeases": ({ devices, settings, now }) => ({
    leases: devices.entries
      .filter(({ nodeType, connections }) => nodeType === undefined && connections.length > 0)
      .flatMap(({ connections, friendlyName = "" }) =>
        connections.map(({ macAddress, ipAddress = "" }) => ({
          macAddress,
          ipAddress,
          hostName: friendlyName,
          expiration: new Date(now + settings.lan.dhcpSettings.leaseMinutes * 60_000).toISOString(),
        })),
      ),
  }),

  "/router/GetIPv6Settings": ({ settings }) => settings.ipv6,
  "/router/SetIPv6Settings": ({ settings }, request, call) => {
    const { wanType, ipv6AutomaticSettings } = request;
    // Compares with the WAN type in force: PPPoE is refused while the line uses DHCP. A request
    // without a type finds no pair, but is let through below because it keeps the present type.
    const isPaired = combinations.some(
      (pair) => pair.wanType === settings.wan.wanType && pair.wanIPv6Type === wanType,
    );
    if (wanType && !isPaired) throw new Refusal("ErrorInvalidIPv6WANType");
    // The nested flag wins over the plain one, and that over the stored one. A false counts as
    // given, because ?? passes over null and undefined alone.
    const isIPv6AutomaticEnabled =
      ipv6AutomaticSettings?.isIPv6AutomaticEnabled ??
      request.isIPv6AutomaticEnabled ??
      settings.ipv6.isIPv6AutomaticEnabled;
    // Built anew, so the duid has to be carried over by hand. The nested automatic settings exist
    // for the type Automatic alone.
    settings.ipv6 = {
      duid: settings.ipv6.duid,
      wanType: wanType ?? settings.ipv6.wanType,
      isIPv6AutomaticEnabled,
      ...((wanType ?? settings.ipv6.wanType) === "Automatic" && {
        ipv6AutomaticSettings: { isIPv6AutomaticEnabled },
      }),
    };
    call.interrupts("WANInterruption");
  },

  "/router/GetMACAddressCloneSettings": ({ settings }) => settings.macClone,
  "/router/SetMACAddressCloneSettings": ({ settings }, { isMACAddressCloneEnabled, macAddress }, call) => {
    // Six pairs of hex digits with colons, in either case. The address is not looked at when
    // cloning is turned off.
    if (isMACAddressCloneEnabled && !/^([\da-f]{2}:){5}[\da-f]{2}$/i.test(macAddress ?? ""))
      throw new Refusal("ErrorInvalidMACAddress");
    // Turning cloning off drops the address, and GetWANStatus then reports the router's own again.
    settings.macClone = {
      isMACAddressCloneEnabled,
      ...(isMACAddressCloneEnabled && macAddress && { macAddress }),
    };
    call.interrupts("WANInterruption");
  },

  "/router/RenewDHCPWANLease": ({ settings }, _request, call) => {
    // A renewal changes no setting; it shows as an interruption of the line.
    if (settings.wan.wanType !== "DHCP") throw new Refusal("ErrorInvalidWANType");
    call.interrupts("WANInterruption");
  },
  "/router/RenewDHCPIPv6WANLease": ({ settings }, _request, call) => {
    if (settings.ipv6.wanType !== "Automatic") throw new Refusal("ErrorInvalidIPv6WANType");
    call.interrupts("WANInterruption");
  },
};
