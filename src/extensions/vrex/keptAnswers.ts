import { vrex } from "../../corvex-lib/corvex-vrex";
import { type TransactionMember, transactionPath } from "../../corvex-lib/corvex-vrex/actions";
import { findGroup, readActionsOf } from "../models/registry";

/** Writes whose read action has the matching name, so that no model is needed to pair them. */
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

/** Never merged into the cache: fields of the previous connection type would stay, and a write is only partial. */
const wanWrite = "/router/SetWANSettings";

/** Reads of another service that a write changes too. A new region puts the radios back to automatic. */
const sideEffects: Readonly<Record<string, string>> = {
  "/powertable/SetPowerTableSettings": "/wirelessap/GetRadioInfo",
};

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

/** Merges a write into the cache, so that the next read needs no request. */
export function takeOver({ action, fields }: Write): void {
  // The admin password and the recovery key are not settings, and stay out of the cache.
  const { adminPassword: _password, resetCode: _code, ...settings } = fields;
  const reads = action === wanWrite ? [] : readsOf(action);
  for (const read of reads) vrex.cache.merge(read, settings);
  forgetSideEffect(action);
  if (action === "/devicelist/SetDeviceProperties") refreshDeviceList();
  else if (reads.length === 0) forget({ action, fields });
}

/** Drops the cached answers that a write may have changed. */
export function forget({ action }: Write): void {
  const service = action.slice(0, action.lastIndexOf("/"));
  const isOfService = (read: string) => read.startsWith(`${service}/Get`) && read !== "/core/GetDeviceInfo";
  for (const read of [...readsOf(action), ...Object.keys(vrex.cache.data).filter(isOfService)]) {
    vrex.cache.clear(read);
  }
  forgetSideEffect(action);
}

function forgetSideEffect(action: string): void {
  const read = sideEffects[action];
  if (read) vrex.cache.clear(read);
}

function refreshDeviceList(): void {
  const refresh = findGroup("devicelist")?.["refreshDevicelist"];
  if (typeof refresh === "function") refresh();
}
