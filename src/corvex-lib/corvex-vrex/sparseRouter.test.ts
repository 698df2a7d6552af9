import { expect, test } from "vitest";
import type { World } from "../../../simulator/world";
import { startApp } from "../../../testing/startApp";
import { baseUrl, type TransactionMember, type VrexAnswer } from "./actions";

const connections = ["band", "bssid", "isGuest", "radioID", "signalDecibels"];

/** What routers leave out of their answers: what they do not know, do not have or do not limit */
const unsaid: Readonly<Record<string, readonly string[]>> = {
  "/core/GetAdminPasswordHint": ["passwordHint"],
  "/core/GetDeviceInfo": ["description", "firmwareVersion", "hardwareVersion"],
  "/core/GetUnsecuredWiFiWarning": ["enabled"],
  "/devicelist/GetDevices": ["deviceType", "isGuest", "lastChangeRevision", "maxAllowedProperties"],
  "/diagnostics/GetScheduledRebootSettings": ["rebootInterval"],
  "/firmwareupdate/GetFirmwareUpdateSettings": ["autoUpdateWindow"],
  "/guestnetwork/GetGuestNetworkSettings": ["broadcastGuestSSID", "canEnableRadio"],
  "/healthcheck/GetHealthCheckResults": ["healthCheckResults"],
  "/homekit/GetHomeKitSettings": ["isPaired"],
  "/macfilter/GetMACFilterSettings": ["maxMACAddresses"],
  "/networkconnections/GetNetworkConnections": connections,
  "/networksecurity/GetThreatSignatureStatus": ["signatureDate"],
  "/nodes/networkconnections/GetNodesWirelessNetworkConnections": connections,
  "/nodes/storage/GetSMBServerSettings": ["password", "username"],
  "/router/GetIPv6Settings": ["ipv6AutomaticSettings", "wanType"],
  "/router/GetLANSettings": [
    "description",
    "maxAllowedDHCPLeaseMinutes",
    "maxDHCPReservationDescriptionLength",
  ],
  "/router/GetWANSettings": ["mtu"],
  "/router/GetWANStatus": ["detectedWANType", "macAddress", "supportedWANTypes"],
  "/wirelessap/GetRadioInfo": ["bssid", "supportedChannels"],
  "/wirelessap/GetWPSServerSessionStatus": ["lastResult", "serverPIN"],
};

/** Some routers leave such a field out, others say `null`. */
const leaveOut =
  (unknown: null | undefined) =>
  ({ router }: World): void => {
    const sparse = (path: string, answer: VrexAnswer): VrexAnswer =>
      JSON.parse(JSON.stringify({ sideEffects: unknown, ...answer }), (name, value) =>
        unsaid[path]?.includes(name) ? unknown : value,
      );
    const answer = router.answer.bind(router);
    router.answer = async (action, request, isAdmin) => {
      const whole = await answer(action, request, isAdmin);
      if (!whole.responses) return sparse(action, whole);
      const paths = (request as TransactionMember[]).map((member) => member.action.replace(baseUrl, ""));
      return { ...whole, responses: whole.responses.map((one, at) => sparse(paths[at] ?? "", one)) };
    };
  };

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
};

test.each([
  ["single router", undefined, "local", "plainRouter"],
  ["mesh", undefined, "cloud", "everyService"],
  ["single router", null, "local", "plainRouter"],
  ["mesh", null, "cloud", "everyService"],
] as const)(
  "a %s that tells only what it must, and %s for the rest, is signed in to, and all is shown",
  async (_, unknown, signedIn, scene) => {
    const app = await startApp({ signedIn, scene, arrange: leaveOut(unknown) });
    await app.until("is Online");
    for (const [screen, text] of Object.entries(screens)) {
      await app.open(screen);
      await app.until(text);
    }
    await app.open("vantrel_mac_filtering");
    await app.tap("Edit");
    await app.seesNo("Maximum number of MAC addresses added.");
    expect(app.log.filter((line) => line.includes("Malformed"))).toEqual([]);
  },
);
