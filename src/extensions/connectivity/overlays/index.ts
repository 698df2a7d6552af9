import { navigate } from "../../../runtime/navigate";
import { getActiveView, shown } from "../../../runtime/screens";
import { session } from "../../../runtime/store";
import { t } from "../../../runtime/text/translate";
import { areAlertsHeld } from "../alertHold";
import type { ConnectivityState } from "../state";
import { type AlertName, type AlertOptions, alertViews } from "./alertViews";
import { confirmLogOut } from "./confirmLogOut";
import { type FatalError, showFatalError } from "./fatalError";
import type { HelpPanel } from "./helpPanel";
import { Overlay, type OverlayActions } from "./overlay";
import { popups } from "./popups";
import { openShowMeHow } from "./showMeHow";
import { openTips, type TipsOptions } from "./tips";

/** Creates the error overlays. At most one of each kind is open. */
export function createOverlays(state: ConnectivityState) {
  const { sandbox } = state;
  const { connectivity, mintReport, nativeCommunicationsManager, uiInterface, util } = sandbox;
  let alertView: Overlay | undefined;
  let offlineView: Overlay | undefined;
  let popup: { clear(): void } | undefined;
  let help: HelpPanel | undefined;
  /**
   * Set when the connection machine finds the cloud down. Only the machine or a user's action closes that overlay.
   */
  let isCloudDown = false;

  /** No overlays during an interruption that the app caused, unless the phone failed to reconnect. */
  const isWelcome = () =>
    state.showsErrors && !areAlertsHeld() && (!state.isInterrupted || state.failedOnSideEffect);

  /** `isInErrorState` mirrors the open overlays; it suppresses spinners and messages. */
  const settle = () => {
    state.isInErrorState = alertView !== undefined || offlineView !== undefined;
  };

  const overlays = {
    manageAlertView(name: string, options: AlertOptions = {}) {
      const isTaken = alertView && (alertView.name === name || alertView.keepOpen);
      if (!isTaken && isWelcome()) {
        uiInterface.hideSpinner();
        alertView?.remove();
        mintReport.leaveBreadcrumb(`Opening Connectivity Alert: ${name}`);
        util.blurActiveInput();
        const content = alertViews[name as AlertName](sandbox, options);
        alertView = new Overlay(sandbox, name, content, actionsWith(options));
      }
      settle();
    },
    /** Clears the alert; with a name, only the alert of that name. */
    clearAlertUI(name?: string) {
      const isHeld = isCloudDown && alertView?.name === "cloudUnavailable";
      if (!isHeld && (name === undefined || name === alertView?.name)) {
        alertView?.clear();
        alertView = undefined;
        if (isCloudDown) overlays.manageAlertView("cloudUnavailable");
      }
      settle();
    },

    openConnectToSsid(options: AlertOptions) {
      state.failedOnSideEffect = true;
      overlays.manageAlertView("connectToSsid", options);
    },
    /** The list of networks shows a router's missing internet connection itself. */
    failWanConnection() {
      const isLocal = state.credentials.record.loginType === "local";
      const isQuiet = isLocal || state.isInterrupted || shown.path.includes("/networkSelect");
      if (!isQuiet) overlays.manageAlertView("noWanConnection");
    },
    failCloudUnavailable() {
      if (!isCloudDown) nativeCommunicationsManager.clearAndHideWebview();
      isCloudDown = true;
      overlays.manageAlertView("cloudUnavailable");
    },
    clearCloudUnavailable() {
      // A sign-in that is being renewed may have found the same.
      if (!isCloudDown) return;
      isCloudDown = false;
      overlays.clearAlertUI("cloudUnavailable");
    },

    failOffline() {
      const view = getActiveView()?.view as { preventDialogs?: boolean } | undefined;
      const isQuiet = view?.preventDialogs || shown.path.includes("/nodesLogin") || state.isInterrupted;
      if (isQuiet || !isWelcome()) return;
      overlays.clearOffline();
      util.blurActiveInput();
      offlineView = new Overlay(sandbox, "Offline", alertViews.offline(sandbox), actionsWith({}));
      settle();
    },
    clearOffline() {
      offlineView?.remove();
      offlineView = undefined;
      settle();
    },

    openConnectivityPopup(name: string, callback?: (status: unknown) => void) {
      overlays.closeConnectivityPopup();
      const next = popups[name as keyof typeof popups](sandbox, callback);
      next.open();
      popup = next;
    },
    closeConnectivityPopup() {
      popup?.clear();
      popup = undefined;
    },
    failureToCommunicate() {
      if (areAlertsHeld()) return;
      nativeCommunicationsManager.clearAndHideWebview();
      overlays.openConnectivityPopup("reachabilityErrorPopup");
    },
    showFatalError(variables: FatalError) {
      if (isWelcome()) showFatalError(sandbox, variables);
    },

    openTroubleshooting({ onBack }: TipsOptions = {}) {
      help?.remove();
      help = openTips(sandbox, onBack);
    },
    closeTroubleshooting: () => help?.close(),
    openShowMehow({ model }: AlertOptions = {}) {
      help?.remove();
      help = openShowMeHow(sandbox, model, async () => {
        const { none } = connectivity.getConnection();
        const isBack = !none && (await connectivity.getSSID()) === model?.get("settings.ssid");
        if (isBack) overlays.clearAlertUI();
      });
    },
  };

  /** Closes the overlay when the user picks one of its actions. */
  function dismiss(): void {
    isCloudDown = false;
    overlays.clearAlertUI();
  }

  /** After the restart that follows, the app opens the given screen. */
  async function leaveFor(path: string): Promise<void> {
    if (!(await confirmLogOut(sandbox))) return;
    dismiss();
    session.set("restartPath", path);
    void connectivity.logout();
  }

  const actionsWith = (options: AlertOptions): OverlayActions => ({
    troubleshoot: connectivity.openTroubleshooting,
    checkSetup() {
      dismiss();
      navigate("vantrel_troubleshooting/startCheckYourSetup");
    },
    showMeHow: () => connectivity.openShowMehow({ ...options }),
    report: () => sandbox.sendFeedback.openEmailForFeedback(t("Trouble with the app")),
    logIn: () => leaveFor("vantrel_login/adminLogin"),
    cloudLogIn: () => leaveFor("vantrel_login/cloudLogin"),
    signUp: () => leaveFor("vantrel_login/signup"),
  });

  return overlays;
}
