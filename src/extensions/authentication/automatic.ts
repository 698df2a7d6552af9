import { vrex } from "../../corvex-lib/corvex-vrex";
import { reportFailure } from "../../runtime/failures";
import { afterFirstScreen } from "../../runtime/idle";
import { navigate } from "../../runtime/navigate";
import { t } from "../../runtime/text/translate";
import { setupMachine } from "../../shared/machines/setupMachine";
import { Failure, failureOf, malformedAnswer } from "../../vrex-js/failure";
import type { Authentication } from "./authentication";
import { showKept } from "./showKept";
import { showScreen } from "./showScreen";
import { verdictOn } from "./verdict";

export async function authorize(auth: Authentication): Promise<void> {
  if (auth.awaitsCode) return;
  auth.resumingSetup = setupMachine.guard("shouldResume");
  try {
    await auth.sandbox.connectivity.checkConnectivity();
  } catch (failure) {
    fail(auth, failure);
    return;
  }
  await auto(auth);
}

/** Signs in with what is stored. What the last run has read is on the screen before anybody answers. */
export async function auto(
  auth: Authentication,
  type: "local" | "cloud" | "notLoggedIn" | "" = auth.sandbox.connectivity.getCredentials().loginType ?? "",
): Promise<void> {
  const { connectivity, device, nativeCommunicationsManager, twoStepVerification } = auth.sandbox;
  if (type === "notLoggedIn") {
    fail(auth, new Failure("refused", { error: "notLoggedIn" }));
    return;
  }
  const credentials = connectivity.getCredentials();
  const wasInSetup = connectivity.isSetup || auth.resumingSetup;
  const appCaching = credentials.fromNative ? "forceCache" : "useCache";
  auth.fromCache = !auth.resumingSetup && (await connectivity.loadVrexCache());
  if (auth.fromCache || credentials.fromNative) vrex.setOptions({ appCaching });
  if (auth.fromCache) {
    connectivity.setIsNodesRouter();
    connectivity.getCachedDeviceInfo();
    // Ahead of the dashboard, whose tiles are then drawn only once.
    showKept();
    const isShown = showScreen(auth, "page/vantrel_homescreen", { replace: true, isLoggingIn: true });
    if (isShown) await new Promise<void>(afterFirstScreen);
  }
  try {
    if (type === "local") await (await import("./local")).signInAtHome(auth);
    else await auth.cloudStartup(credentials);
    if (device.os === "ios" && nativeCommunicationsManager.getVersion()) {
      if (auth.resumingSetup) auth.resumeSetup();
      else setupMachine.send("DISCOVER");
    }
  } catch (failure) {
    // While the router was silent the user has begun to replace it: that setup keeps the screen.
    if (connectivity.isSetup && !wasInSetup) return;
    const isNative = nativeCommunicationsManager.getVersion() !== false;
    if (isNative) {
      nativeCommunicationsManager.sendInfoToNative({ type: "error", key: "auto login fail", data: failure });
    } else if (verdictOn(failure) === "needsCode") {
      await twoStepVerification.startOtpFlow();
      return;
    }
    fail(auth, failure);
  }
}

/**
 * Only a refusal ends the stored sign-in. Where nobody answered it is good for the next time, and the user can look
 * for another way in.
 */
export function fail(auth: Authentication, failure: unknown): void {
  if (auth.isOver) return;
  const { connectivity, uiInterface } = auth.sandbox;
  auth.fromCache = false;
  const isStored = Boolean(connectivity.getCredentials().loginType) && !auth.resumingSetup;
  if (isStored && verdictOn(failure) !== "unknown") connectivity.failAuthentication(failure);
  else {
    uiInterface.hideSpinner();
    navigate("vantrel_login", { errorResponse: failure });
    if (isStored) explain(auth, failure);
  }
}

/** Says why the stored sign-in led nowhere, although the phone's connection works. */
function explain({ sandbox }: Authentication, failure: unknown): void {
  const { connectivity, dialog, nativeCommunicationsManager } = sandbox;
  const { kind, result } = failureOf(failure);
  if (kind === "interrupted") return;
  reportFailure("the stored sign-in failed", failure);
  if (nativeCommunicationsManager.getVersion()) return;
  const isLocal = connectivity.getCredentials().loginType === "local";
  void dialog.alert({
    message:
      kind !== "lost" || result === malformedAnswer
        ? t("Sorry. We have encountered an unexpected error.")
        : isLocal
          ? t("Your request timed out. Please check your connection and try again.")
          : t(
              "We are not able to communicate with the cloud. Please check your internet connection and try again.",
            ),
    buttonLabels: { cancel: t("Close") },
  });
}
