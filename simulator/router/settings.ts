/*
 * Builds the state in which a simulated router begins, out of the home's address, Wi-Fi names,
 * passwords and serial number, with fixed values for the rest. usualSettings puts it together from
 * the smaller builders, and the Router constructor keeps the result as its settings. From then on
 * the router's line, its network name and the parental rules in force are worked out from this one
 * object whenever they are asked for. What may be changed later is therefore made anew on each
 * call, while the constants of the module are shared by all routers.
 */
import type { ScheduledRebootSettings } from "../../src/corvex-lib/corvex-vrex/actions/diagnostics";
import type {
  FirewallRules,
  PortRangeForwardingRule,
  PortRangeTriggeringRule,
  SinglePortForwardingRule,
} from "../../src/corvex-lib/corvex-vrex/actions/firewall";
import type { FirmwareUpdateSettings } from "../../src/corvex-lib/corvex-vrex/actions/firmwareupdate";
import type { GuestNetworkSettings } from "../../src/corvex-lib/corvex-vrex/actions/guestnetwork";
import type { LinkAggregationSettings } from "../../src/corvex-lib/corvex-vrex/actions/linkaggregation";
import type { MacFilterSettings } from "../../src/corvex-lib/corvex-vrex/actions/macfilter";
import type {
  NetworkSecuritySettings,
  SetNetworkSecurityRequest,
} from "../../src/corvex-lib/corvex-vrex/actions/networksecurity";
import type { NetworkTopology } from "../../src/corvex-lib/corvex-vrex/actions/nodes/ardentmesh";
import type { PortId } from "../../src/corvex-lib/corvex-vrex/actions/nodes/setup";
import type { DeviceMode } from "../../src/corvex-lib/corvex-vrex/actions/nodes/smartmode";
import type { SmbServerSettings } from "../../src/corvex-lib/corvex-vrex/actions/nodes/storage";
import type {
  ParentalControlSettings,
  WanSchedule,
} from "../../src/corvex-lib/corvex-vrex/actions/parentalcontrol";
import type { PowerTableSettings } from "../../src/corvex-lib/corvex-vrex/actions/powertable";
import type { QosSettings } from "../../src/corvex-lib/corvex-vrex/actions/qos";
import type { IPv6Settings, LanSettings, WanSettings } from "../../src/corvex-lib/corvex-vrex/actions/router";
import type { LedNightMode } from "../../src/corvex-lib/corvex-vrex/actions/routerleds";
import type { Radio, RadioInfo, WpsSessionStatus } from "../../src/corvex-lib/corvex-vrex/actions/wirelessap";
import type { WirelessSchedulerSettings } from "../../src/corvex-lib/corvex-vrex/actions/wirelessscheduler";
import type { Home } from "../home";
import { subnetStart, toAddress } from "./addresses";
import { type ClockSettings, localTimeZone } from "./clock";

/** Everything that the router keeps for its user, in the form in which it answers. Plain data. */
export interface RouterSettings {
  /**
   * The order counts: Router.networkName is the SSID of the first radio, or an empty string when
   * there is none.
   */
  radios: RadioInfo;
  wps: { enabled: boolean };
  wpsSession: WpsSessionStatus;
  dfs: { isDFSSupported: boolean; isDFSEnabled: boolean };
  mlo: { isMLOSupported: boolean; isMLOEnabled: boolean };
  /**
   * Required removes the optional marks of the app's type, so a default has to name each field and
   * readers need not handle a missing one.
   */
  scheduler: Required<WirelessSchedulerSettings>;
  guestNetwork: GuestNetworkSettings;
  macFilter: Required<MacFilterSettings>;
  /**
   * Router.line passes this to the modem and stays at "Connecting" as long as the modem does not
   * accept it.
   */
  wan: WanSettings;
  ipv6: IPv6Settings;
  macClone: { isMACAddressCloneEnabled: boolean; macAddress?: string };
  lan: LanSettings;
  linkAggregation: LinkAggregationSettings;
  singlePorts: FirewallRules<SinglePortForwardingRule>;
  portRanges: FirewallRules<PortRangeForwardingRule>;
  portTriggers: FirewallRules<PortRangeTriggeringRule>;
  qos: Required<QosSettings>;
  lvvp: { isEnabled: boolean };
  parentalControl: ParentalControlSettings;
  /**
   * The profiles are typed as part of the request that sets them, and are kept here beside the
   * switches because rulesInForce needs both. These profiles take the place of parentalControl's
   * rules once the router offers a network security service.
   */
  networkSecurity: NetworkSecuritySettings & Pick<SetNetworkSecurityRequest, "engineConfigs">;
  /**
   * Schedules are judged by the wall time that routerTime makes of this, not by the time of the
   * host.
   */
  clock: ClockSettings;
  userConsent: boolean;
  unsecuredWiFiWarning: boolean;
  homekit: { isEnabled: boolean; isPaired: boolean };
  powerTable: Required<PowerTableSettings>;
  scheduledReboot: Required<ScheduledRebootSettings>;
  leds: LedNightMode;
  firmwareUpdate: FirmwareUpdateSettings;
  heartbeatInterval: number;
  /**
   * As "Master" the router calls itself "master" on its network, otherwise by its node's name.
   * Router.secureAccount replaces the factory password in this mode alone.
   */
  deviceMode: DeviceMode;
  topology: NetworkTopology;
  healthCheckModules: string[];
  /**
   * A cable in another port leaves the line "Disconnected". While Router.cablePort is undefined,
   * the cable counts as being in this one.
   */
  wanPort: PortId;
  smbServer: SmbServerSettings;
  motionSensing: { isMotionSensingEnabled: boolean };
}

const everyDay = (hours: string): WanSchedule => ({
  sunday: hours,
  monday: hours,
  tuesday: hours,
  wednesday: hours,
  thursday: hours,
  friday: hours,
  saturday: hours,
});
/**
 * One "1" for each half hour of the day, indexes 0 to 47, where accessOf takes "0" as blocked. It
 * returns a new object each time, so that changing one schedule leaves the others alone.
 */
export const alwaysAllowed = (): WanSchedule => everyDay("1".repeat(48));

/**
 * The radios of all routers point to this one array, so it must not be changed in place.
 */
const securityTypes = ["None", "WPA2-Personal", "WPA2/WPA3-Mixed-Personal", "WPA3-Personal"];

/** The QX300 has two radios; both carry the home's one network. */
function radios({ wifi, nodes }: Home): Radio[] {
  // These four characters become the fourth and fifth bytes of both BSSIDs: a serial number that
  // ends in 0110 gives 01:10. The last byte, 24 or 50, tells the two radios apart. A home without
  // nodes gets 0000.
  const serial = nodes[0]?.serialNumber.slice(-4) ?? "0000";
  const shared = {
    supportedSecurityTypes: securityTypes,
    maxRADIUSSharedKeyLength: 64,
  };
  // Flat on purpose of the spreads below: each radio copies these values and can then be set
  // without the other.
  const settings = {
    isEnabled: true,
    mode: "802.11mixed",
    ssid: wifi.name,
    broadcastSSID: true,
    channelWidth: "Auto" as const,
    channel: 0,
    security: "WPA2-Personal",
  };
  // A function because a spread copies only the outer level. With one shared object, a new
  // passphrase on one radio would also appear on the other.
  const password = () => ({ wpaPersonalSettings: { passphrase: wifi.password } });
  // The same array serves as each channel list of the 2.4GHz radio, so an in-place change would
  // reach them all. The initial channel 0 is in this list and in the one for 5GHz.
  const low = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11];
  const high = [0, 36, 40, 44, 48, 149, 153, 157, 161];
  return [
    {
      ...shared,
      radioID: "RADIO_2.4GHz",
      physicalRadioID: "RADIO_2.4GHz",
      bssid: `70:B3:D5:${serial.slice(0, 2)}:${serial.slice(2)}:24`,
      band: "2.4GHz",
      supportedModes: ["802.11mixed"],
      defaultMixedMode: "802.11mixed",
      supportedChannels: low,
      supportedWideChannels: low,
      supportedChannelsForChannelWidths: [
        { channelWidth: "Auto", channels: low },
        { channelWidth: "Standard", channels: low },
      ],
      settings: { ...settings, ...password() },
    },
    {
      ...shared,
      radioID: "RADIO_5GHz",
      physicalRadioID: "RADIO_5GHz",
      bssid: `70:B3:D5:${serial.slice(0, 2)}:${serial.slice(2)}:50`,
      band: "5GHz",
      supportedModes: ["802.11mixed"],
      defaultMixedMode: "802.11mixed",
      supportedChannels: high,
      supportedWideChannels: high,
      supportedChannelsForChannelWidths: [
        { channelWidth: "Auto", channels: high },
        { channelWidth: "Standard", channels: high },
        { channelWidth: "Wide", channels: high },
        { channelWidth: "Wide80", channels: high },
      ],
      settings: { ...settings, ...password() },
    },
  ];
}

function guestNetwork({ guestWifi }: Home): GuestNetworkSettings {
  // The ids are those that radios() gives, and the literal type makes a misspelt one a compile
  // error.
  const radio = (radioID: "RADIO_2.4GHz" | "RADIO_5GHz") => ({
    radioID,
    isEnabled: true,
    broadcastGuestSSID: true,
    guestSSID: guestWifi.name,
    guestWPAPassphrase: guestWifi.password,
    canEnableRadio: true,
  });
  // The guest network as a whole starts switched off, although both its radios are enabled and
  // already carry name and password.
  return {
    isGuestNetworkEnabled: false,
    canEnableGuestNetwork: true,
    radios: [radio("RADIO_2.4GHz"), radio("RADIO_5GHz")],
  };
}

/**
 * Called once for each of the three kinds of port rule, so that each has its own rules array. With
 * a shared one, a rule added to one kind would turn up in the others.
 */
const firewall = () => ({ rules: [], maxRules: 50, maxDescriptionLength: 32 });

/**
 * Spread into both parentalControl and networkSecurity, so the two begin with equal limits. They
 * are inclusive in refuseBeyondLimits: 14 rules pass and a fifteenth is refused, and lengths are
 * measured in bytes.
 */
const parentalLimits = {
  maxRuleDescriptionLength: 32,
  maxRuleMACAddresses: 10,
  maxRuleBlockedURLLength: 32,
  maxRuleBlockedURLs: 10,
  maxRules: 14,
};

/** The app asks for none of them. */
const unreadLimits = { maxDeviceRules: 30, maxApplicationRules: 30, maxPortRanges: 3 };

/** A router that has been set up and otherwise left as it came. */
export function usualSettings(home: Home): RouterSettings {
  const { address, networkPrefixLength = 24 } = home.router;
  // The start of the subnet as a number, from which the DHCP range is counted. With the usual
  // prefix of 24 there are 2 ** 8 = 256 addresses, so clients get offsets 10 to 254, and 255, the
  // broadcast address, stays out. A prefix of 16 moves the end to 65,534.
  const subnet = subnetStart(address, networkPrefixLength);
  return {
    radios: { isBandSteeringSupported: false, isBandSteeringEnabled: false, radios: radios(home) },
    wps: { enabled: true },
    wpsSession: { isWPSSessionInProgress: false, serverPIN: "31415926", lastResult: "" },
    dfs: { isDFSSupported: true, isDFSEnabled: false },
    mlo: { isMLOSupported: true, isMLOEnabled: false },
    scheduler: {
      isWirelessSchedulerEnabled: false,
      wirelessSchedule: alwaysAllowed(),
      configuredRadios: [],
      configurableRadios: ["RADIO_2.4GHz", "RADIO_5GHz"],
    },
    guestNetwork: guestNetwork(home),
    macFilter: { macFilterMode: "Disabled", macAddresses: [], maxMACAddresses: 32 },
    wan: { wanType: "DHCP", mtu: 0, wanTaggingSettings: { isEnabled: false } },
    ipv6: {
      wanType: "Automatic",
      ipv6AutomaticSettings: { isIPv6AutomaticEnabled: true },
      isIPv6AutomaticEnabled: true,
      duid: "00:02:03:09:05:05:70:B3:D5:30:01:10",
    },
    macClone: { isMACAddressCloneEnabled: false },
    lan: {
      ipAddress: address,
      networkPrefixLength,
      minNetworkPrefixLength: 16,
      maxNetworkPrefixLength: 30,
      hostName: `Vantrel${home.nodes[0]?.serialNumber.slice(-5)}`,
      minAllowedDHCPLeaseMinutes: 1,
      maxAllowedDHCPLeaseMinutes: 525_600,
      maxDHCPReservationDescriptionLength: 63,
      isDHCPEnabled: true,
      dhcpSettings: {
        leaseMinutes: 1440,
        firstClientIPAddress: toAddress(subnet + 10),
        lastClientIPAddress: toAddress(subnet + 2 ** (32 - networkPrefixLength) - 2),
        reservations: [],
      },
    },
    linkAggregation: { isEnabled: false, aggregatedPorts: [1, 2] },
    singlePorts: firewall(),
    portRanges: firewall(),
    portTriggers: firewall(),
    qos: {
      isQoSEnabled: false,
      isQoSAutoPrioritizingEnabled: false,
      upstreamBandwidthbps: 0,
      downstreamBandwidthbps: 0,
      deviceRules: [],
      applicationRules: [],
      maxPrioritizedDevices: 3,
      maxDescriptionLength: 32,
      ...unreadLimits,
    },
    lvvp: { isEnabled: false },
    parentalControl: { isParentalControlEnabled: false, rules: [], ...parentalLimits },
    networkSecurity: {
      isNetworkSecurityEnabled: false,
      isThreatDetectionEnabled: false,
      isMaliciousWebsiteDetectionEnabled: false,
      isParentalControlEnabled: false,
      engineConfigs: { profiles: { deviceSpecificProfiles: [] } },
      ...parentalLimits,
      maxTotalAllowedURLs: 25,
      predefinedFilters: [],
      supportedCategories: [],
    },
    clock: localTimeZone(),
    userConsent: true,
    unsecuredWiFiWarning: false,
    homekit: { isEnabled: true, isPaired: false },
    powerTable: { isPowerTableSelectable: true, country: "USA", supportedCountries: ["USA", "CAN", "AUS"] },
    scheduledReboot: { isScheduledRebootEnabled: false, rebootInterval: "Weekly" },
    leds: { Enable: false, StartingTime: 20, EndingTime: 8 },
    firmwareUpdate: {
      updatePolicy: "AutomaticallyCheckAndInstall",
      autoUpdateWindow: { startMinute: 0, durationMinutes: 240 },
    },
    heartbeatInterval: 120,
    deviceMode: "Master",
    topology: { configurationMode: "Automatic", networkNodes: [] },
    healthCheckModules: ["SpeedTest"],
    wanPort: 1,
    smbServer: { isAnonymousAccessEnabled: true, username: "", password: "" },
    motionSensing: { isMotionSensingEnabled: false },
  };
}
