/*
 * Drives the app against a simulated router that says very little, and checks that its screens
 * still fill and that saving harms nothing. `tellLittle` first sets up some features in the
 * simulated world, then wraps the router's `answer`, so that answers are thinned on their way out.
 * The router's own settings stay whole, which lets the tests compare what the app shows or saves
 * with what is really set.
 */
import { expect, test } from "vitest";
import { accessOf } from "../../../simulator/router/rules";
import type { World } from "../../../simulator/world";
import { startApp } from "../../../testing/startApp";
import { baseUrl, type TransactionMember, type VrexAnswer } from "./actions";

/**
 * Shared by the single router's and the mesh's question about signals, so both lose the same
 * fields.
 */
const connections = ["band", "bssid", "isGuest", "radioID", "signalDecibels"];

/** What routers leave out of their answers: what they do not know, do not have or do not limit */
const unsaid: Readonly<Record<string, readonly string[]>> = {
  "/core/GetAdminPasswordHint": ["passwordHint"],
  "/core/GetDeviceInfo": ["description", "firmwareVersion", "hardwareVersion"],
  "/core/GetUnsecuredWiFiWarning": ["enabled"],
  "/devicelist/GetDevices": ["deviceType", "isGuest", "lastChangeRevision", "maxAllowedProperties"],
  "/diagnostics/GetScheduledRebootSettings": ["rebootInterval"],
  "/firmwareupdate/GetFirmwareUpdateSettings": ["autoUpdateWindow"],
  "/guestnetwork/GetGuestNetworkSettings": ["broadcastGuestSSID", "canEnableRadio", "isEnabled", "minLength"],
  "/healthcheck/GetHealthCheckResults": ["healthCheckResults"],
  "/homekit/GetHomeKitSettings": ["isPaired"],
  "/macfilter/GetMACFilterSettings": ["maxMACAddresses"],
  "/networkconnections/GetNetworkConnections": connections,
  "/networksecurity/GetNetworkSecuritySettings": ["engineConfigs"],
  "/networksecurity/GetThreatSignatureStatus": ["signatureDate"],
  "/nodes/diagnostics/GetBackhaulInfo": ["connectionType"],
  "/nodes/networkconnections/GetNodesWirelessNetworkConnections": connections,
  "/nodes/storage/GetSMBServerSettings": ["password", "username"],
  "/router/GetIPv6Settings": ["ipv6AutomaticSettings", "wanType"],
  "/router/GetLANSettings": [
    "description",
    "maxAllowedDHCPLeaseMinutes",
    "maxDHCPReservationDescriptionLength",
  ],
  "/router/GetMACAddressCloneSettings": ["isMACAddressCloneEnabled"],
  "/router/GetWANSettings": ["mtu", "vlanID"],
  "/router/GetWANStatus": ["detectedWANType", "ipAddress", "macAddress", "supportedWANTypes", "wanIPv6Type"],
  "/wirelessap/GetRadioInfo": [
    ...["bssid", "channelWidth", "supportedChannels", "supportedModes", "supportedSecurityTypes"],
  ],
  "/wirelessscheduler/GetWirelessSchedulerSettings": ["wirelessSchedule"],
  "/wirelessap/GetWPSServerSessionStatus": ["lastResult", "serverPIN"],
};

/**
 * Some routers leave such a field out, others say `null`, and to some an empty list and an empty record are one thing.
 * A few write a number as a text, and none as an empty one. These pass IPv6 through, so they have no such address of their own.
 */
const tellLittle =
  (unknown: null | undefined, empty: object | null, numbers: "number" | "text" = "number") =>
  ({ router }: World): void => {
    router.settings.ipv6.wanType = "Pass-through";
    const { guestNetwork, macClone, wan } = router.settings;
    // The clone is on, but its flag is among the fields left out, so the switch that the test
    // finds on cannot come from the flag.
    Object.assign(macClone, { isMACAddressCloneEnabled: true, macAddress: "02:11:22:33:44:55" });
    // `isEnabled` is left out as well: the `"isEnabled":true` expected in the phone's secrets has
    // to be worked out from the rest of the answer.
    Object.assign(guestNetwork, {
      isGuestNetworkEnabled: true,
      guestPasswordRestrictions: { minLength: 4 },
    });
    guestNetwork.radios.length = 1;
    wan.wanTaggingSettings = { isEnabled: false, vlanTaggingSettings: { vlanID: 0 } };
    // Works on a copy, so the router's settings are not thinned with the answer. Inner values are
    // visited first, and a record emptied by its left-out fields then counts as empty too: with
    // `undefined` and `[]`, `{ vlanID: 0 }` in a WAN answer becomes `{}` and then `[]`. The added
    // `sideEffects` keeps the outermost record from being empty.
    const sparse = (path: string, answer: VrexAnswer): VrexAnswer =>
      JSON.parse(JSON.stringify({ sideEffects: [], ...answer }), (name, value) => {
        // Matched by name alone, at whatever depth the field stands in the answer to this action.
        const isUnsaid = unsaid[path]?.includes(name);
        // Has to come before the general case: as text, 80 becomes `"80"` and a left-out number
        // becomes `""`, where other left-out fields become `unknown`.
        if (numbers === "text" && typeof value === "number") return isUnsaid ? "" : String(value);
        if (isUnsaid) return unknown;
        return typeof value === "object" && Object.keys(value ?? {}).length === 0 ? empty : value;
      });
    // Bound before the method is replaced; looked up later, `answer` would be the wrapper, which
    // would call itself without end.
    const answer = router.answer.bind(router);
    router.answer = async (action, request, isAdmin) => {
      const whole = await answer(action, request, isAdmin);
      if (!whole.responses) return sparse(action, whole);
      // Responses carry no action name here, so they are matched to the request's members by
      // position. `unsaid` is keyed by bare path, hence the base URL is cut off.
      const paths = (request as TransactionMember[]).map((member) => member.action.replace(baseUrl, ""));
      return { ...whole, responses: whole.responses.map((one, at) => sparse(paths[at] ?? "", one)) };
    };
  };

/**
 * Opened in this order within one running app; each text is what the test waits for on that
 * screen.
 */
const screens: Readonly<Record<string, string>> = {
  vantrel_devicelist: "Maya's phone",
  vantrel_wireless: "Harbour Home",
  vantrel_guest_access: "Harbour Guest",
  vantrel_local_network_settings: "Client lease time (minutes)",
  vantrel_node_internet_settings: "Automatic Configuration - DHCP",
  vantrel_router_admin: "Automatic Firmware Update",
  "vantrel_router_admin/routerPassword": "Router Password",
  "vantrel_router_admin/scheduledRestart": "Scheduled Restart",
  "vantrel_router_admin/nodes": "Living room",
  vantrel_external_storage: "No connected drives.",
  vantrel_network_security: "Network Security is OFF",
  vantrel_parental_controls: "Control a Device",
  vantrel_safe_browsing: "Safe Browsing applies to all devices on your network.",
  "vantrel_port_settings/singlePortForwardingView": "Add a rule if you would like",
};

// Three ways of saying little, each tried on a single router and on a mesh. `undefined` drops a
// field with its name, while `null` keeps the name.
test.each([
  ["single router", undefined, [], "number", "local", "plainRouter"],
  ["mesh", undefined, [], "number", "cloud", "everyService"],
  ["single router", null, null, "number", "local", "plainRouter"],
  ["mesh", null, null, "number", "cloud", "everyService"],
  ["single router", undefined, {}, "text", "local", "plainRouter"],
  ["mesh", undefined, {}, "text", "cloud", "everyService"],
] as const)(
  "a %s that tells only what it must, %s for the rest and %j for what is empty, and a %s for a number, is signed in to, and all is shown",
  async (_, unknown, empty, numbers, signedIn, scene) => {
    const app = await startApp({ signedIn, scene, arrange: tellLittle(unknown, empty, numbers) });
    await app.until("is Online");
    for (const [screen, text] of Object.entries(screens)) {
      await app.open(screen);
      await app.until(text);
    }
    if (scene === "everyService") {
      await app.open("vantrel_router_admin/nodes");
      await app.tap("Office");
      await app.until("Living room");
    }
    await app.open("vantrel_node_internet_settings");
    await app.tap("Additional Settings");
    expect(await app.isOn("MAC Address Clone")).toBe(true);
    await app.open("vantrel_mac_filtering");
    await app.tap("Edit");
    // A missing limit must not be taken for 0, which would make even an empty list full. The text
    // rows send `""`, and `Number("")` is 0.
    await app.seesNo("Maximum number of MAC addresses added.");
    // A screen may show its text although another answer was rejected, so the log is checked too.
    // Comparing lists makes a failure print the lines.
    expect(app.log.filter((line) => line.includes("Malformed"))).toEqual([]);
    // A router that replaces this one gets the same guest network.
    expect(app.world.phone.secrets.get("gn")).toContain('"isEnabled":true');
  },
);

test("what is saved after such answers fills the list that was empty, and changes nothing else", async () => {
  const app = await startApp({ signedIn: "local", arrange: tellLittle(undefined, {}) });
  const { settings } = app.world.router;
  // `settings` is the router's live record. Without a copy, the comparisons below would hold it
  // against itself.
  const { lan, singlePorts, macFilter, parentalControl } = structuredClone(settings);

  await app.open("vantrel_local_network_settings");
  await app.type("Client lease time (minutes)", "777");
  for (const name of ["Save", "Continue"]) await app.tap(name);
  await app.until("Settings successfully saved");
  // The lease time is typed as text and must arrive as a number, with all else in `lan` as before.
  expect(settings.lan).toEqual({ ...lan, dhcpSettings: { ...lan.dhcpSettings, leaseMinutes: 777 } });

  await app.open("vantrel_port_settings/singlePortForwardingView");
  await app.tap("Add a rule");
  const fields = { "Application name": "Web", "Internal port": "80", "External port": "8080" };
  for (const [label, text] of Object.entries({ ...fields, "Device IP address": "192.168.1.20" }))
    await app.type(label, text);
  await app.tap("Save");
  await app.until("Rule saved.");
  // `isEnabled` and `protocol` are not entered above, so they are what the form fills in by
  // itself.
  const rule = {
    isEnabled: true,
    description: "Web",
    protocol: "Both",
    internalPort: 80,
    externalPort: 8080,
  };
  // The empty list reached the app as `{}`, yet what is saved must be a list again, with just this
  // rule.
  expect(settings.singlePorts).toEqual({
    ...singlePorts,
    rules: [{ ...rule, internalServerIPAddress: "192.168.1.20" }],
  });

  await app.open("vantrel_mac_filtering");
  await app.tap("Edit");
  await app.type("MAC address", "AA:BB:CC:DD:EE:01");
  for (const name of ["Add a Rule", "Save"]) await app.tap(name);
  await app.until("Saved");
  expect(settings.macFilter).toEqual({ ...macFilter, macAddresses: ["AA:BB:CC:DD:EE:01"] });

  await app.open("vantrel_parental_controls");
  for (const name of ["Control a Device", /Leo's tablet/, "Pause Internet Access"]) await app.tap(name);
  await app.until("Internet paused");
  // `blockedURLs` must be a true empty list, not the `{}` that stands for one in the answers. The
  // rule's other fields are left open.
  expect(settings.parentalControl).toEqual({
    ...parentalControl,
    isParentalControlEnabled: true,
    rules: [expect.objectContaining({ blockedURLs: [] })],
  });
  // Asks the simulator's own rules whether the pause takes effect, not just whether it was stored.
  expect(accessOf(app.world.router, "Leo's tablet").isBlocked).toBe(true);
});
