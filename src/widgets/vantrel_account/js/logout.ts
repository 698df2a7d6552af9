import { passwordChangeModel } from "../../../extensions/models/account/management";
import type { Sandbox } from "../../../runtime/sandbox";
import { local } from "../../../runtime/store";

/** What older versions of the app stored of a sign-in, and the marks of an unfinished setup */
const keys = [
  "adminPassword",
  "adminPass",
  "loginType",
  "credentials",
  "setup:state",
  "setup:started",
  "setup:offline",
];

export function adminLogout({ authentication, storage }: Sandbox): void {
  passwordChangeModel.clearAttributes();
  for (const key of keys) local.remove(key);
  // The Wi-Fi passwords that are kept for a router's replacement. The next sign-in reads them again.
  for (const key of ["wifi", "gn"]) storage.remove(key);
  authentication.logout();
}
