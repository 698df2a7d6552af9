/*
 * Describes the fields for the internet connection and for a cloned MAC address. Small helpers
 * build groups of fields under a record's name, and wanFields spreads these groups side by side,
 * so several connection types share the same labels and limits. What belongs to one type alone is
 * written out there.
 */
import { text } from "../../runtime/text/translate";
import type { FieldConfig, FormField } from "./field";

const address = (label: string): FormField => ({
  label,
  placeholder: "0.0.0.0",
  kind: "address",
  maxlength: 15,
});

/**
 * The record may itself be a path: "tpSettings.staticSettings" gives
 * "tpSettings.staticSettings.gateway". The bridge can't use this helper, because its address is
 * named staticIPAddress.
 */
const staticFields = (record: string): FieldConfig => ({
  [`${record}.ipAddress`]: address(text("IP address")),
  [`${record}.subnetMask`]: address(text("Subnet mask")),
  [`${record}.gateway`]: address(text("Default gateway")),
  [`${record}.dnsServer1`]: address(text("DNS 1")),
  [`${record}.dnsServer2`]: address(text("DNS 2 (optional)")),
  [`${record}.dnsServer3`]: address(text("DNS 3 (optional)")),
});

/**
 * Serves both pppoeSettings and tpSettings. The lengths allow up to 9999 minutes and 999 seconds;
 * they do not enforce a lowest value.
 */
const connectionFields = (record: string): FieldConfig => ({
  [`${record}.username`]: { label: text("Username") },
  [`${record}.password`]: { label: text("Password"), kind: "password" },
  [`${record}.maxIdleMinutes`]: { label: text("Max idle time (minutes)"), kind: "number", maxlength: 4 },
  [`${record}.reconnectAfterSeconds`]: {
    label: text("Redial period (seconds)"),
    kind: "number",
    maxlength: 3,
  },
});

/** `/router/SetWANSettings4` */
export const wanFields: FieldConfig = {
  mtu: { label: text("Size"), kind: "number", maxlength: 4 },
  ...staticFields("staticSettings"),
  ...connectionFields("pppoeSettings"),
  "pppoeSettings.serviceName": { label: text("Service name (optional)") },
  "wanTaggingSettings.vlanTaggingSettings.vlanID": {
    label: text("VLAN ID (optional)"),
    kind: "number",
    maxlength: 4,
  },
  ...connectionFields("tpSettings"),
  "tpSettings.server": address(text("Server IP address")),
  ...staticFields("tpSettings.staticSettings"),
  "bridgeSettings.staticSettings.staticIPAddress": address(text("IP address")),
  "bridgeSettings.staticSettings.subnetMask": address(text("Subnet mask")),
  "bridgeSettings.staticSettings.gateway": address(text("Default gateway")),
  "bridgeSettings.staticSettings.dnsServer1": address(text("DNS 1")),
};

/** `/router/SetMACAddressCloneSettings` */
export const macCloneFields: FieldConfig = {
  macAddress: { label: text("MAC address"), placeholder: "00:00:00:00:00:00", maxlength: 17 },
};
