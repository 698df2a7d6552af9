import { vrex } from "../../../corvex-lib/corvex-vrex";
import { requestTo } from "../../../extensions/discoveredRouters/requestTo";
import { unsecuredWiFiWarning } from "../../../extensions/models/coreModel";
import { globalEvent } from "../../../runtime/globalEvent";
import { navigate } from "../../../runtime/navigate";
import type { Sandbox } from "../../../runtime/sandbox";
import { local, session } from "../../../runtime/store";
import { failureOf } from "../../../vrex-js/failure";
import { isSignedInToCloud, type Outcome } from "./wizard";

export interface SetUpRouter {
  serialNumber: string;
  adminPassword: string;
}

/** Finds the router again, and asks it whether its wizard has been completed. Rejects when it is not there. */
export async function isConfigured(
  { connectivity, discoveredRouters }: Sandbox,
  serialNumber: string,
): Promise<boolean> {
  await discoveredRouters.clearAndSearch();
  await connectivity.refreshIP();
  await connectivity.setToLocal();
  const [router] = discoveredRouters.getRouterBySerialNumber(serialNumber);
  if (!router) throw new Error("the phone is on another router's network");
  const { enabled } = (await vrex.send("/core/GetUnsecuredWiFiWarning", {}, requestTo(router))).output;
  router.service.isConfigured = !enabled;
  unsecuredWiFiWarning.set({ enabled });
  return !enabled;
}

/** From a router that has been set up to the account, or to the sign-in that the user has chosen */
export async function leadOn(sandbox: Sandbox, router: SetUpRouter, outcome: Outcome): Promise<void> {
  const { authentication, connectivity, discoveredRouters, nativeCommunicationsManager, uiInterface } =
    sandbox;
  const { createAccount, loginWithCredentials, checkRouterSettings } = outcome;
  const { serialNumber, adminPassword } = router;
  const openCloudSignIn = () => navigate("vantrel_login/login2", { loginType: "cloud" });
  vrex.setAuth("");
  await connectivity.setCredentials(router);
  nativeCommunicationsManager.sendInfoToNative({ type: "adminPassword", adminPassword });
  connectivity.deleteRouterCache(serialNumber);

  // The welcome screen has cleared the history, and the account's screens need a way back.
  sandbox.history.push("vantrel_login");
  const hasAccount = isSignedInToCloud(sandbox);
  if (hasAccount || createAccount || loginWithCredentials) session.set("restartFromSetup", "true");
  if (hasAccount) {
    local.set("rootSpinnerText", "");
    discoveredRouters.clearCache(serialNumber);
    globalEvent.emit("restartApp");
  } else if (createAccount) navigate("vantrel_login/signup");
  else if (loginWithCredentials && checkRouterSettings) openCloudSignIn();
  else {
    session.set("legacySetupLocalLogin", "true");
    // The iOS host still shows the dashboard of the router from before the setup.
    const mustRestart = authentication.loggedIn && nativeCommunicationsManager.getVersion();
    const signIn = () => authentication.localStartup({ loginType: "local", ...router }, true);
    try {
      await signIn().catch((failure: unknown) =>
        failureOf(failure).kind === "lost" ? signIn() : Promise.reject(failure),
      );
    } catch {
      uiInterface.hideSpinner();
      openCloudSignIn();
      return;
    }
    if (!mustRestart) return;
    nativeCommunicationsManager.sendStatusToNative("setupCompleted");
    connectivity.deleteRouterCache(serialNumber);
    globalEvent.emit("restartApp");
  }
}
