import { text } from "../../runtime/text/translate";
import type { FieldConfig } from "./field";

/** `/router/LANSettings` */
export const lanFields: FieldConfig = {
  ipAddress: { label: text("IP address"), kind: "address", maxlength: 15 },
  subnetMask: { label: text("Subnet mask"), kind: "address", maxlength: 15 },
  "dhcpSettings.firstClientIPAddress": { label: text("Start IP address"), kind: "address", maxlength: 15 },
  "dhcpSettings.maxUsers": { label: text("Maximum number of users"), kind: "number", maxlength: 5 },
  "dhcpSettings.leaseMinutes": { label: text("Client lease time (minutes)"), kind: "number", maxlength: 6 },
  "dhcpSettings.dnsServer1": { label: text("DNS 1"), placeholder: "0.0.0.0", kind: "address", maxlength: 15 },
  "dhcpSettings.dnsServer2": {
    label: text("DNS 2 (optional)"),
    placeholder: "0.0.0.0",
    kind: "address",
    maxlength: 15,
  },
  "dhcpSettings.dnsServer3": {
    label: text("DNS 3 (optional)"),
    placeholder: "0.0.0.0",
    kind: "address",
    maxlength: 15,
  },
};
