import { accountDeletionModel, passwordChangeModel } from "../../../extensions/models/account/management";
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

export function adminLogout({ authentication }: Sandbox): void {
  passwordChangeModel.clearAttributes();
  accountDeletionModel.clearAttributes();
  for (const key of keys) local.remove(key);
  authentication.logout();
}
