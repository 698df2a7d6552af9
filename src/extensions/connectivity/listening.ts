/*
 * Connects app-wide events and the phone's own document events to the connectivity manager and the
 * shared state. One set of listeners stays for good; the foreground set and the deferred restart
 * each return a function that ends them. Both of these listen for "restartApp": the first restarts
 * at once, the second only remembers the request until its returned function is called.
 */
import { vrex } from "../../corvex-lib/corvex-vrex";
import { hasNetworkManager, networkManager } from "../../plugins/network-manager";
import { session } from "../../runtime/store";
import type { Connectivity } from "./connectivity";
import type { HostCredentials } from "./credentials";
import type { ConnectivityState } from "./state";

/** Listeners that stay active in the background too. */
export function listenAlways(state: ConnectivityState, manager: Connectivity): void {
  const { globalEvent, discoveredRouters, nativeCommunicationsManager } = state.sandbox;

  const interrupt = (isInterrupted: boolean) => () => {
    console.log(`UI INTERRUPTION:${isInterrupted ? "Started" : "Finished"}`);
    state.isInterrupted = isInterrupted;
    vrex.identities.forget();
  };
  // The flag is copied to each holder, so all copies must change together. While it is true, a
  // refused sign-in causes no restart, because failAuthentication returns early on state.isSetup.
  const setUp = (isSetup: boolean) => () => {
    console.log(`EVENT::Handling ${isSetup ? "setupStarted" : "setupFinished"}`);
    state.isSetup = isSetup;
    discoveredRouters.isSetup = isSetup;
    // The machine and the network manager may not exist yet when a setup starts; they are then
    // skipped here.
    if (manager.iceMachine) manager.iceMachine.context.isSetup = isSetup;
    if (hasNetworkManager()) networkManager.toggleSetup(isSetup);
    vrex.setOptions({ skipWANReconnectPolling: isSetup });
    if (!isSetup && session.get("isNativeView") === "true") nativeCommunicationsManager.hideWebview();
  };
  const showErrors = (showsErrors: boolean) => () => {
    state.showsErrors = showsErrors;
  };

  globalEvent.on("uiInterruptionStarted", interrupt(true));
  globalEvent.on("uiInterruptionFinished", interrupt(false));
  globalEvent.on("setupStarted", setUp(true));
  globalEvent.on("setupFinished", setUp(false));
  globalEvent.on("setupShowErrorMessages", showErrors(true));
  globalEvent.on("setupHideErrorMessages", showErrors(false));
  // An empty or missing number falls back to the router's own, read when the event arrives and not
  // at registration.
  globalEvent.on("setNodesSetupSerialNumber", (serialNumber) => {
    state.nodesSetupSerialNumber = serialNumber || state.serialNumber;
  });
  // The manager's methods are handed over unbound, here and below, so they must be arrow-function
  // fields to keep their "this".
  globalEvent.on("login", manager.followModels);
  globalEvent.on("updateCredentials", manager.setCredentials);
  globalEvent.on("sideEffectFailToReconnect", manager.sideEffectFailToReconnect);
  globalEvent.on("FATALERROR", manager.showFatalError);
  globalEvent.on("showMeHow", manager.openShowMehow);
  globalEvent.on("stopListenToWiFiChanges", manager.stopListenToWiFiChanges);
  followPhone(manager);
  document.addEventListener("updateCredentials", (event) =>
    manager.setCredentialsFromNative(event as unknown as HostCredentials),
  );
}

/** Listeners for the time in the foreground. Returns the function that removes them. */
export function listenInFront(manager: Connectivity): () => void {
  const { globalEvent } = manager.sandbox;
  // Removal works only with the identical function reference, so these handlers must not be
  // wrapped or replaced in between.
  document.addEventListener("offline", manager.offline);
  document.addEventListener("online", manager.online);
  const stops = [
    globalEvent.on("listenToWiFiChanges", manager.listenToWiFiChanges),
    globalEvent.on("restartApp", manager.restartApp),
    globalEvent.on("logout", manager.logout),
    globalEvent.on("notifications.childNodeOffline", manager.routerOfflineFromAction),
    globalEvent.on("notifications.routerOffline", manager.routerOfflineFromNotification),
  ];
  return () => {
    document.removeEventListener("offline", manager.offline);
    document.removeEventListener("online", manager.online);
    for (const stop of stops) stop();
  };
}

/** A restart that is requested in the background waits. The returned function carries it out, if there was one. */
export function deferRestart(manager: Connectivity): () => void {
  let isRequested = false;
  const stop = manager.sandbox.globalEvent.on("restartApp", () => {
    isRequested = true;
  });
  return () => {
    // Stops listening first, so the restart below cannot be recorded here again. Three requests in
    // the background still give one restart.
    stop();
    if (isRequested) manager.restartApp();
  };
}

/** The phone may change networks without a report: in the background, or while it is offline. */
function followPhone(manager: Connectivity): void {
  let endSuspension: (() => void) | undefined;
  document.addEventListener("pause", () => {
    // A second pause without a resume keeps the first suspension; a new one would overwrite the
    // only function that ends it.
    endSuspension ??= vrex.identities.suspend();
  });
  document.addEventListener("resume", () => {
    endSuspension?.();
    endSuspension = undefined;
  });
  // On resume this runs after the listener above, since listeners fire in the order they were
  // added: the suspension has ended before the identities are forgotten.
  for (const event of ["resume", "online", "offline"]) {
    document.addEventListener(event, () => {
      vrex.identities.forget();
      void manager.setNavigatorConnectionType();
    });
  }
}
