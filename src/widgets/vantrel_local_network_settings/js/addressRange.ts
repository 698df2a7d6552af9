import { getEndDHCPRangeForMaxUsers, getMaxUsersLimit } from "../../../corvex-lib/corvex-util/lan";
import type { LanSettingsModel } from "../../../extensions/models/lanSettingsModel";

export const startPath = "dhcpSettings.firstClientIPAddress";

const headOf = (address: string) => `${address.split(".", 2).join(".")}.`;

/** What is left of an edit to an address whose first two octets cannot be changed */
export function preventDeleteValues(previous: string, typed: string): string {
  const parts = typed.split(".");
  const isIntact = headOf(typed) === headOf(previous) && parts.length === previous.split(".").length;
  if (isIntact) return typed;
  return headOf(previous) + (parts.length <= 4 ? parts.slice(2).join(".") : "");
}

const isValid = (lan: LanSettingsModel, path: string) => lan.preValidate(path, lan.getAt(path)) === "";

/** The start address takes the first three octets of the router's. */
export function followRouterAddress(lan: LanSettingsModel): void {
  if (!isValid(lan, "ipAddress")) return;
  const { ipAddress, dhcpSettings } = lan.attributes;
  const host = dhcpSettings.firstClientIPAddress.split(".")[3] ?? "";
  lan.set(startPath, [...ipAddress.split(".", 3), host].join("."));
  updateRange(lan);
}

/** Works out how many clients fit and where their range ends. Values that are not valid change neither. */
export function updateRange(lan: LanSettingsModel): void {
  const { ipAddress, subnetMask, dhcpSettings } = lan.attributes;
  const { firstClientIPAddress, maxUsers } = dhcpSettings;
  const limit = getMaxUsersLimit(ipAddress, firstClientIPAddress, subnetMask);
  if (limit === 0) return;
  lan.set("dhcpSettings.maxUsersLimit", limit);
  if (!isValid(lan, "dhcpSettings.maxUsers")) return;
  lan.set(
    "dhcpSettings.lastClientIPAddress",
    getEndDHCPRangeForMaxUsers(firstClientIPAddress, Number(maxUsers)),
  );
}
