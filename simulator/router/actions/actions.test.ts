/*
 * Puts requests to a simulated router and checks its answers: the reads of the start-up, writes
 * that are read back, refusals and limits. `enter` builds a fresh world, with a scene if one is
 * named, and `ask` sends an action to the router of that world. The helpers share the one `world`
 * variable, so `enter` has to run before any of them.
 */
import { afterEach, expect, test, vi } from "vitest";
import { baseUrl, transactionPath } from "../../../src/corvex-lib/corvex-vrex/actions";
import { type SceneName, scenes } from "../../scenes";
import { stateOf } from "../../state";
import { World } from "../../world";
import { alwaysAllowed } from "../settings";

let world: World;
const enter = (scene?: SceneName) => {
  world = new World();
  if (scene) scenes[scene](world, 1);
};
const ask = (action: string, request: unknown = {}) => world.router.answer(action, request, true);
// The scene test has already ended its last world when this runs, so `end` has to bear a second
// call.
afterEach(() => {
  world.end();
  vi.useRealTimers();
});

const parentalRule = { description: "", macAddresses: ["02:5E:A1:00:00:0B"], blockedURLs: [] };

/**
 * Reads that must succeed in both scenes, with and without the optional services.
 */
const fixed = [
  "/macfilter/GetMACFilterSettings",
  "/router/GetMACAddressCloneSettings",
  "/wirelessap/GetWPSServerSessionStatus",
  "/ownednetwork/GetOwnedNetworkID",
  "/router/GetIPv6Settings",
  "/router/GetWANSettings",
  "/networkconnections/GetNetworkConnections",
  "/router/GetLANSettings",
  "/firewall/GetSinglePortForwardingRules",
  "/firewall/GetPortRangeForwardingRules",
  "/firewall/GetPortRangeTriggeringRules",
  "/locale/GetLocalTime",
  "/locale/GetTimeSettings",
];
/**
 * Reads that succeed with every service, and must be unknown actions to a router without the
 * optional ones.
 */
const optional = [
  "/nodes/healthcheck/GetSupportedHealthCheckModules",
  "/core/GetAdminPasswordHint",
  "/qos/GetQoSSettings",
  "/lvvp/GetLVVPSettings",
  "/wirelessscheduler/GetWirelessSchedulerSettings",
  "/wirelessap/GetDFSSettings",
  "/wirelessap/GetMLOSettings",
  "/core/GetDataUploadUserConsent",
  "/homekit/GetHomeKitSettings",
  "/nodes/smartmode/GetDeviceMode",
  "/powertable/GetPowerTableSettings",
  "/diagnostics/GetScheduledRebootSettings",
  "/routerleds/GetLedNightModeSetting",
  "/routerleds/GetLedNightModeSetting",
];

test.each<[SceneName, string[]]>([
  ["noOptionalService", [...fixed, "/parentalcontrol/GetParentalControlSettings"]],
  ["everyService", [...fixed, ...optional, "/networksecurity/GetNetworkSecuritySettings"]],
])("%s: every read of the app's start-up is answered", async (scene, paths) => {
  enter(scene);
  const members = paths.map((path) => ({ action: baseUrl + path, request: {} }));
  // All reads travel in one transaction. If that is refused as a whole, the empty default makes
  // the count below fail with a plain message.
  const { responses = [] } = await ask(transactionPath, members);
  expect(responses.filter(({ result }) => result === "OK")).toHaveLength(paths.length);
  if (scene === "noOptionalService") {
    for (const path of optional) expect(await ask(path)).toMatchObject({ result: "_ErrorUnknownAction" });
  }
});

/**
 * A complete week that the router accepts. The refusal test spoils only its Friday, so nothing
 * else in the rule is left to object to.
 */
const week = { ...alwaysAllowed(), monday: "0".repeat(48) };
/**
 * The part common to both kinds of forwarding rule; each case adds its ports. The server address
 * has to lie in the router's LAN, or the write is refused before its ports are compared.
 */
const rule = {
  isEnabled: true,
  description: "Game",
  protocol: "UDP",
  internalServerIPAddress: "192.168.1.14",
};

test.each<[name: string, request: object, read?: string]>([
  ["/core/*DataUploadUserConsent", { userConsent: false }],
  ["/core/*UnsecuredWiFiWarning", { enabled: true }],
  ["/diagnostics/*ScheduledRebootSettings", { isScheduledRebootEnabled: true, rebootInterval: "Monthly" }],
  ["/firewall/*SinglePortForwardingRules", { rules: [{ ...rule, externalPort: 80, internalPort: 8080 }] }],
  [
    "/firewall/*PortRangeForwardingRules",
    { rules: [{ ...rule, firstExternalPort: 1, lastExternalPort: 9 }] },
  ],
  [
    "/firmwareupdate/*FirmwareUpdateSettings",
    { updatePolicy: "Manual", autoUpdateWindow: { startMinute: 60 } },
  ],
  ["/homekit/*HomeKitSettings", { isEnabled: false }],
  ["/linkaggregation/*LinkAggregationSettings", { isEnabled: true, aggregatedPorts: [0, 1] }],
  ["/locale/*TimeSettings", { timeZoneID: "JST-9-NO-DST", autoAdjustForDST: false }],
  ["/lvvp/*LVVPSettings", { isEnabled: true }],
  ["/macfilter/*MACFilterSettings", { macFilterMode: "Deny", macAddresses: ["02:5E:A1:00:00:0B"] }],
  ["/nodes/smartmode/*DeviceMode", { mode: "Slave" }],
  [
    "/parentalcontrol/*ParentalControlSettings",
    { isParentalControlEnabled: true, rules: [{ ...parentalRule, wanSchedule: week }] },
  ],
  ["/powertable/*PowerTableSettings", { country: "CAN" }],
  [
    "/qos/*QoSSettings",
    {
      isQoSEnabled: true,
      deviceRules: [{ macAddress: "02:5E:A1:00:00:0B", description: "Console" }],
      applicationRules: [],
    },
  ],
  ["/router/*IPv6Settings", { wanType: "Pass-through" }],
  ["/router/*MACAddressCloneSettings", { isMACAddressCloneEnabled: true, macAddress: "02:00:00:00:00:01" }],
  [
    "/router/*WANSettings",
    { wanType: "PPPoE", mtu: 1492, pppoeSettings: { username: "me", password: "secret" } },
  ],
  [
    "/routerleds/*LedNightModeSetting2",
    { Enable: true, StartingTime: 0, EndingTime: 24 },
    "/routerleds/GetLedNightModeSetting",
  ],
  ["/routerstatus/*HeartbeatInterval", { heartbeatInterval: 60 }],
  ["/wirelessap/*DFSSettings", { isDFSEnabled: true }],
  ["/wirelessap/*MLOSettings", { isMLOEnabled: true }],
  ["/wirelessap/*WPSServerSettings", { enabled: false }],
])("%s: a read gives what was written", async (name, request, read = name.replace("*", "Get")) => {
  enter("everyService");
  expect(await ask(name.replace("*", "Set"), request)).toMatchObject({ result: "OK" });
  // A read may hold more than was written: the port lists, for instance, also carry their
  // `maxRules`.
  expect(await ask(read)).toMatchObject({ result: "OK", output: request });
});

/**
 * A copy, so that building a request cannot change the settings it is meant to be refused for.
 */
const lan = () => structuredClone(world.router.settings.lan);
/**
 * Everything but the one reservation stays as the router has it, so a refusal can only be about
 * that.
 */
const reserve = (macAddress: string, ipAddress: string, description = "TV") => ({
  ...lan(),
  dhcpSettings: { ...lan().dhcpSettings, reservations: [{ macAddress, ipAddress, description }] },
});

// The requests are functions because the table is built before any world exists; they read the
// router's settings once `enter` has run.
test.each<[result: string, action: string, request: () => object]>([
  [
    "ErrorInvalidPassphrase",
    "/wirelessap/SetRadioSettings",
    () => {
      const { radios } = structuredClone(world.router.settings.radios);
      for (const { settings } of radios) settings.wpaPersonalSettings = { passphrase: "" };
      return { radios };
    },
  ],
  [
    "ErrorRulesOverlap",
    "/firewall/SetSinglePortForwardingRules",
    () => {
      // Both rules claim external port 80, one for UDP and one for both protocols, so they clash
      // on UDP.
      const one = { ...rule, externalPort: 80, internalPort: 80 };
      return { rules: [one, { ...one, protocol: "Both" }] };
    },
  ],
  ["ErrorReservationsOverlap", "/router/SetLANSettings", () => reserve("02:5E:A1:00:00:0B", "192.168.1.1")],
  [
    "ErrorReservationDescriptionInvalid",
    "/router/SetLANSettings",
    () => reserve("02:5E:A1:00:00:0B", "192.168.1.9", " "),
  ],
  [
    "ErrorInvalidWANSchedule",
    "/parentalcontrol/SetParentalControlSettings",
    () => ({
      rules: [{ ...parentalRule, wanSchedule: { ...week, friday: "" } }],
    }),
  ],
])("%s refuses what would harm the home", async (result, action, request) => {
  enter();
  // Compared after the refusal: a refused write must leave nothing behind, not even a part of the
  // request.
  const before = structuredClone(world.router.settings);
  expect(await ask(action, request())).toEqual({ result });
  expect(world.router.settings).toEqual(before);
});

test("every scene can be played", () => {
  // Must come before the worlds are made, so that the timers they start are the fake ones.
  vi.useFakeTimers();
  for (const scene of Object.keys(scenes) as SceneName[]) {
    enter(scene);
    vi.advanceTimersByTime(60_000);
    // Turning the state into JSON also proves that it can be serialised. The scene's name is the
    // message if this fails.
    expect(JSON.stringify(stateOf(world)), scene).toContain("serialNumber");
    // `afterEach` reaches only the last world, so each one is ended here before the next replaces
    // it.
    world.end();
  }
});

const sites = (count: number) => Array.from({ length: count }, (_, number) => `site${number}.example`);

// Pairs on both sides of a limit: 10 sites pass and 11 do not, a site of 32 characters passes and
// one of 33 does not.
test.each([
  ["OK", { blockedURLs: sites(10) }],
  ["ErrorTooManyBlockedURLs", { blockedURLs: sites(11) }],
  ["OK", { blockedURLs: ["a".repeat(32)] }],
  ["ErrorBlockedURLTooLong", { blockedURLs: ["a".repeat(33)] }],
  ["ErrorMissingMACAddress", { macAddresses: [] }],
  ["ErrorTooManyMACAddresses", { macAddresses: Array(11).fill("02:5E:A1:00:00:0B") }],
  ["ErrorDescriptionTooLong", { description: "a".repeat(33) }],
])("both forms of a rule are answered with %s at the limits", async (result, fields) => {
  const { blockedURLs, ...common } = { ...parentalRule, ...fields };
  enter();
  const rules = [{ ...common, blockedURLs, wanSchedule: week }];
  expect(await ask("/parentalcontrol/SetParentalControlSettings", { rules })).toMatchObject({ result });
  // The scene is applied to the same world, after the first form has been answered.
  scenes.everyService(world, 1);
  // This form names each site twice, plain and with a wildcard. Ten sites make 20 entries and must
  // still pass, and so must the 34 characters of "*." before a site of 32: the limits apply to
  // sites, not to entries.
  const blackList = blockedURLs.flatMap((site) => [site, `*.${site}`]);
  const engineConfigs = {
    profiles: { deviceSpecificProfiles: [{ ...common, urlWhiteBlackList: { blackList } }] },
  };
  expect(await ask("/networksecurity/SetNetworkSecuritySettings", { engineConfigs })).toMatchObject({
    result,
  });
});
