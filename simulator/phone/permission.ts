import type { PermissionStatus } from "../../src/plugins/permission-diagnostics/definitions";

/** A service of the phone that has a switch, and that an app needs the user's permission for. */
export interface Permission {
  isOn: boolean;
  status: PermissionStatus;
  /** What the user answers when the system asks next; yes when it does not say */
  nextAnswer?: "denied_once" | "denied_always";
}

/** The system asks the user, unless the user has refused for good or has no say. */
export function askUser(permission: Permission): PermissionStatus {
  if (!["denied_always", "restricted"].includes(permission.status))
    permission.status = permission.nextAnswer ?? "authorized";
  delete permission.nextAnswer;
  return permission.status;
}
