import * as v from "valibot";
import { vrex } from "../../corvex-lib/corvex-vrex";
import type { DeviceInfo } from "../../corvex-lib/corvex-vrex/actions/core";
import { globalEvent } from "../../runtime/globalEvent";
import { navigate } from "../../runtime/navigate";
import { sleep } from "../../runtime/sleep";
import { local, session } from "../../runtime/store";
import { t } from "../../runtime/text/translate";
import { Failure, failureOf } from "../../vrex-js/failure";
import { getDeviceInfoModel } from "../models/coreModel";
import { devicelist } from "../models/devicelist";
import type { Authentication } from "./authentication";
import { checkConnection } from "./connectionCheck";
import { showScreen } from "./showScreen";
import { verdictOn } from "./verdict";

/** Milliseconds that a router may need after its start until it answers every read */
export const startTime = 40_000;

const Applet = v.object({ path: v.string(), options: v.optional(v.record(v.string(), v.unknown())) });

/** Whoever issued the sign-in has just said yes: another refusal says nothing of it, and counts as an outage. */
export const notYet = (refusal: Failure): Failure => new Failure("lost", { ...refusal, status: 503 });

export async function finish(auth: Authentication, shouldGoHome: boolean): Promise<void> {
  const { connectivity, uiInterface, util } = auth.sandbox;
  // The web pages of a router have just set it up: what was kept of it is old.
  const isAfterSetup = session.get("legacySetupLocalLogin") !== null;
  session.remove("legacySetupLocalLogin");
  const isShown = auth.fromCache && !isAfterSetup;
  if (isShown) {
    uiInterface.hideSpinner();
    globalEvent.emit("finishStartup");
  }
  util.shared.setSession();
  if (connectivity.getCredentials().loginType === "cloud") readAccount();
  else if (connectivity.isNodesRouter) globalEvent.emit("notifications.clearPayloadStack");

  await readRouter(auth, isShown).catch((failure: unknown) => {
    throw verdictOn(failure) === "refused" ? notYet(failureOf(failure)) : failure;
  });
  connectivity.clearAlertUI();
  globalEvent.emit("ratings:session");
  globalEvent.emit("login");
  if (local.get("refusedConsent") !== null) {
    const { serialNumber } = connectivity.getCredentials();
    void import("../models/refusedConsent").then(({ sendRefusedConsent }) =>
      sendRefusedConsent(serialNumber),
    );
  }
  if (shouldGoHome) leadOn(auth, isShown);
}

/** The dashboard shows what is kept of the router, and reads it anew itself. */
async function readRouter(auth: Authentication, isShown: boolean): Promise<void> {
  const { connectivity, productConfig, uiInterface } = auth.sandbox;
  const isFromHost = connectivity.getCredentials().fromNative;
  if (!isShown && !isFromHost) vrex.setOptions({ appCaching: false });
  const kept = isShown ? vrex.cache.deviceInfo : undefined;
  const output = kept ?? ((await patiently(auth, () => getDeviceInfoModel.fetch())).output as DeviceInfo);
  globalEvent.emit("preload");
  productConfig.init(output.modelNumber, output.hardwareVersion);
  if (!kept) connectivity.setVrexCache({ output });
  if (!isShown) {
    void connectivity.setCredentials({ serialNumber: output.serialNumber });
    globalEvent.emit("finishStartup");
    uiInterface.replaceSpinner(t("Getting router settings..."), { label: "authentication" });
  }
  if (isShown || isFromHost) devicelist.listen();
  else
    await patiently(auth, () => devicelist.init(), startTime).catch((failure: unknown) => {
      // Nobody is signed in, so nobody wants to hear what a poll finds.
      devicelist.stopPolling();
      throw failure;
    });
  if (isFromHost) void devicelist.refreshCache();
  // The dashboard that is shown already does it after its own reads.
  if (!isShown) checkConnection(auth.sandbox);
}

/**
 * A router that has just started refuses some reads at first, which must not end the sign-in. They are repeated for
 * `longest` milliseconds, by default once.
 */
export async function patiently<Result>(
  auth: Authentication,
  read: () => Promise<Result>,
  longest = 0,
): Promise<Result> {
  const end = Date.now() + longest;
  for (let isLast = false; ; isLast = Date.now() >= end) {
    try {
      return await read();
    } catch (failure) {
      const isRefused = failureOf(failure).kind === "refused" && verdictOn(failure) === "unknown";
      if (!isRefused || isLast || auth.isOver) throw failure;
    }
    auth.sandbox.connectivity.closeConnectivityPopup();
    await sleep(3000);
  }
}

/** The menu and the settings can wait for it. The models tell the user of a failure. */
async function readAccount(): Promise<void> {
  globalEvent.emit("ratings:enable");
  const { accountManagementModel, preferencesModel } = await import("../models/account/management");
  preferencesModel.fetch().catch(() => {});
  accountManagementModel.fetch().catch(() => {});
}

function leadOn(auth: Authentication, isShown: boolean): void {
  const { nativeCommunicationsManager, uiInterface } = auth.sandbox;
  const applet = local.read("initialAppletToLoad", Applet);
  if (auth.setup) navigate("vantrel_setup/successSetup", { replace: true });
  else if (applet) {
    local.remove("initialAppletToLoad");
    const isOpen = showScreen(auth, applet.path, applet.options);
    if (isOpen) nativeCommunicationsManager.sendToNative("navigateFromWebview");
  } else if (!isShown)
    showScreen(auth, "page/vantrel_homescreen", { notCached: true, replace: true, isLoggingIn: true });
  else return;
  // Not before the navigation, which keeps the spinner up until its screen is there.
  uiInterface.hideSpinner();
}
