import { vrex } from "../../corvex-lib/corvex-vrex";
import { type TransactionMember, transactionPath } from "../../corvex-lib/corvex-vrex/actions";
import { findGroup, readActionsOf } from "../models/registry";

/** Write actions whose read action has the same name, so it needs no model that knows both. */
const pairs = new Set([
  "/wirelessap/SetWPSServerSettings",
  "/parentalcontrol/SetParentalControlSettings",
  "/core/SetUnsecuredWiFiWarning",
  "/nodes/smartmode/SetDeviceMode",
  "/networksecurity/SetNetworkSecuritySettings",
  "/networksecurity/SetNetworkSecuritySettings2",
  "/nodes/storage/SetSMBServerSettings",
  "/firewall/SetSinglePortForwardingRules",
  "/firewall/SetPortRangeForwardingRules",
  "/firewall/SetPortRangeTriggeringRules",
  "/firmwareupdate/SetFirmwareUpdateSettings",
  "/routerstatus/SetHeartbeatInterval",
  "/qos/SetQoSSettings",
  "/router/SetIPv6Settings",
  "/core/SetDataUploadUserConsent",
  "/homekit/SetHomeKitSettings",
  "/locale/SetTimeSettings",
  "/powertable/SetPowerTableSettings",
  "/router/SetMACAddressCloneSettings",
  "/nodes/setup/SetSimpleWiFiSettings",
  "/router/SetLANSettings",
  "/guestnetwork/SetGuestNetworkSettings",
  "/macfilter/SetMACFilterSettings",
  "/linkaggregation/SetLinkAggregationSettings",
  "/nodes/setup/SetWANPort",
  "/motionsensing/SetMotionSensingSettings",
]);

/** A type of connection leaves the settings of another one behind, and a write knows only some of its own. */
const wanWrite = "/router/SetWANSettings";

interface Write {
  action: string;
  fields: Record<string, unknown>;
}

const readsOf = (action: string): string[] =>
  pairs.has(action) ? [action.replace("/Set", "/Get")] : readActionsOf(action);

/** The settings that a request writes. */
export function writesOf(action: string, request: unknown): Write[] {
  const { baseUrl } = vrex.getOptions();
  const members =
    action === transactionPath
      ? (request as TransactionMember[]).map((member) => ({
          ...member,
          action: member.action.replace(baseUrl, ""),
        }))
      : [{ action, request }];
  return members
    .filter((member) => member.action.includes("/Set"))
    .map((member) => ({ action: member.action, fields: (member.request ?? {}) as Write["fields"] }));
}

/** A read right after a write shows what was written, without asking the router. */
export function takeOver({ action, fields }: Write): void {
  // Keys to the router are no settings of it.
  const { adminPassword: _password, resetCode: _code, ...settings } = fields;
  const reads = action === wanWrite ? [] : readsOf(action);
  for (const read of reads) vrex.cache.merge(read, settings);
  if (action === "/devicelist/SetDeviceProperties") refreshDeviceList();
  else if (reads.length === 0) forget({ action, fields });
}

/** What the router holds now only the router knows. */
export function forget({ action }: Write): void {
  const service = action.slice(0, action.lastIndexOf("/"));
  const isOfService = (read: string) => read.startsWith(`${service}/Get`) && read !== "/core/GetDeviceInfo";
  for (const read of [...readsOf(action), ...Object.keys(vrex.cache.data).filter(isOfService)]) {
    vrex.cache.clear(read);
  }
}

function refreshDeviceList(): void {
  const refresh = findGroup("devicelist")?.["refreshDevicelist"];
  if (typeof refresh === "function") refresh();
}
