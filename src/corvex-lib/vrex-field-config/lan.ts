import { text } from "../../runtime/text/translate";
import type { FieldConfig } from "./field";

/** `/router/LANSettings` */
export const lanFields: FieldConfig = {
  ipAddress: { label: text("IP address"), maxlength: 15 },
  subnetMask: { label: text("Subnet mask"), maxlength: 15 },
  "dhcpSettings.firstClientIPAddress": { label: text("Start IP address"), maxlength: 15 },
  "dhcpSettings.maxUsers": { label: text("Maximum number of users"), maxlength: 5 },
  "dhcpSettings.leaseMinutes": { label: text("Client lease time (minutes)"), maxlength: 5 },
  "dhcpSettings.dnsServer1": { label: text("DNS 1"), placeholder: "0.0.0.0", maxlength: 15 },
  "dhcpSettings.dnsServer2": { label: text("DNS 2 (optional)"), placeholder: "0.0.0.0", maxlength: 15 },
  "dhcpSettings.dnsServer3": { label: text("DNS 3 (optional)"), placeholder: "0.0.0.0", maxlength: 15 },
};
