import { vrex } from "../../corvex-lib/corvex-vrex";
import { inTime } from "../../plugins/shell";
import { local, session } from "../../runtime/store";
import { t } from "../../runtime/text/translate";
import { masked } from "./credentials";
import { restartApp, showRootSpinner } from "./restart";
import type { Situation } from "./situation";

/** Milliseconds that the cloud has to take the tokens back */
const longestRevocation = 5000;

/** Ends the sign-in. Nothing of it stays on the phone, but on which tab it began. */
export async function logout(situation: Situation, isPhoneOffline: boolean): Promise<void> {
  const { sandbox, credentials } = situation;
  const { loginType, adminPassword, username } = credentials.record;
  showRootSpinner(t("Logging out..."));
  local.set("lastLoginType", loginType || (adminPassword ? "local" : username ? "cloud" : ""));
  credentials.close();
  sandbox.storage.remove("originalCredentials");
  session.remove("shouldSkipAssociate");
  vrex.pause();
  forgetRouters(situation);

  const revocation = isPhoneOffline ? undefined : sandbox.authentication?.revokeTokens?.();
  if (revocation) await inTime(revocation, longestRevocation).catch(() => {});

  // Answers that were still on their way may have been kept.
  forgetRouters(situation);
  sandbox.nativeCommunicationsManager.clearCredentials();
  credentials.clear();
  restartApp(sandbox);
}

function forgetRouters(situation: Situation): void {
  local.remove("iceMachineConnectivity");
  vrex.cache.clear();
  situation.sandbox.connectivity.deleteRouterCache();
}

/** The cloud no longer takes the token. The stored sign-in begins anew after the restart. */
export function failUnknownSession(situation: Situation): void {
  const { connectivity, device, globalEvent, nativeCommunicationsManager } = situation.sandbox;
  if (device.os === "ios") {
    nativeCommunicationsManager.sendToNative("unknownSessionToken");
    return;
  }
  showRootSpinner(t("Your cloud session has expired. Please wait..."));
  connectivity.deleteRouterCache();
  globalEvent.emit("restartApp");
}

/** The automatic sign-in has failed: the sign-in screen opens and says why. */
export function failAuthentication(situation: Situation, response?: unknown): void {
  if (situation.isSetup) return;
  const { credentials, sandbox } = situation;
  const { stack } = new Error("failAuthentication");
  const failure =
    typeof response === "string" ? { error: response } : JSON.parse(JSON.stringify(response ?? {}));
  session.set("errorResponse", { ...failure, stack });
  console.log("failAuthentication", failure, masked(credentials.record));
  session.set("restartPath", "vantrel_login/login2");
  void credentials.merge({ loginType: "", serialNumber: "" });
  sandbox.nativeCommunicationsManager.clearCredentials();
  sandbox.globalEvent.emit("restartApp");
}
