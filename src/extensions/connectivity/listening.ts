import { vrex } from "../../corvex-lib/corvex-vrex";
import { hasNetworkManager, networkManager } from "../../plugins/network-manager";
import type { Emitter } from "../../runtime/emitter";
import { session } from "../../runtime/store";
import { findGroup } from "../models/registry";
import type { NodeNotification } from "./childNode";
import type { ConnectionRecord } from "./connectionRecord";
import type { Connectivity } from "./connectivity";
import type { HostCredentials, UserCredentials } from "./credentials";
import type { Situation } from "./situation";

declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    uiInterruptionStarted: [];
    uiInterruptionFinished: [];
    /** A setup runs from the one to the other. */
    setupStarted: [];
    setupFinished: [];
    setupShowErrorMessages: [];
    setupHideErrorMessages: [];
    setNodesSetupSerialNumber: [serialNumber?: string];
    updateCredentials: [fields: UserCredentials];
    /** A user has signed in, and the start-up reads are done. */
    login: [];
    logout: [];
    /** How to get the phone back to a Wi-Fi, as help */
    showMeHow: [options?: Record<string, unknown>];
    FATALERROR: [variables: { event: Emitter; hasShownFatalErrorCount: number }];
    /** A restart or a change of the Wi-Fi has not brought the phone back. */
    sideEffectFailToReconnect: [];
    "notifications.childNodeOffline": [notification: NodeNotification];
  }
}

/** Heard in every state of the app. */
export function listenAlways(
  situation: Situation,
  manager: Connectivity,
  connection: ConnectionRecord,
): void {
  const { globalEvent, discoveredRouters, setupConnectivity, nativeCommunicationsManager } =
    situation.sandbox;

  const interrupt = (isInterrupted: boolean) => () => {
    console.log(`UI INTERRUPTION:${isInterrupted ? "Started" : "Finished"}`);
    situation.isInterrupted = isInterrupted;
    setupConnectivity.uiInterruption = isInterrupted;
  };
  const setUp = (isSetup: boolean) => () => {
    console.log(`EVENT::Handling ${isSetup ? "setupStarted" : "setupFinished"}`);
    situation.isSetup = isSetup;
    discoveredRouters.isSetup = isSetup;
    if (manager.iceMachine) manager.iceMachine.context.isSetup = isSetup;
    if (hasNetworkManager()) networkManager.toggleSetup(isSetup);
    vrex.setOptions({ skipWANReconnectPolling: isSetup });
    if (!isSetup && session.get("isNativeView") === "true") nativeCommunicationsManager.hideWebview();
  };
  const showErrors = (showsErrors: boolean) => () => {
    situation.showsErrors = showsErrors;
  };

  globalEvent.on("uiInterruptionStarted", interrupt(true));
  globalEvent.on("uiInterruptionFinished", interrupt(false));
  globalEvent.on("setupStarted", setUp(true));
  globalEvent.on("setupFinished", setUp(false));
  globalEvent.on("setupShowErrorMessages", showErrors(true));
  globalEvent.on("setupHideErrorMessages", showErrors(false));
  globalEvent.on("setNodesSetupSerialNumber", (serialNumber) => {
    situation.nodesSetupSerialNumber = serialNumber || situation.serialNumber;
  });
  globalEvent.on("updateCredentials", manager.setCredentials);
  globalEvent.on("radioInfo", connection.setRadios);
  globalEvent.on("sideEffectFailToReconnect", manager.sideEffectFailToReconnect);
  globalEvent.on("FATALERROR", manager.showFatalError);
  globalEvent.on("showMeHow", manager.openShowMehow);
  globalEvent.on("stopListenToWiFiChanges", manager.stopListenToWiFiChanges);
  // The models come with the sign-in.
  globalEvent.on("login", () => {
    manager.connectivityMonitorStarted = true;
    const radios = findGroup("wireless")?.["radioCollection"] as Emitter | undefined;
    const devices = findGroup("devicelist")?.["deviceCollection"] as Emitter | undefined;
    radios?.on("collectionSync", takeRadios, connection);
    devices?.on("collectionSync", getRouterInfo, manager);
    takeRadios.call(connection);
    void manager.getRouterInfo();
  });
  document.addEventListener("updateCredentials", (event) =>
    manager.setCredentialsFromNative(event as unknown as HostCredentials),
  );
}

/** The answer itself may have gone to somebody else: the last one is kept. */
function takeRadios(this: ConnectionRecord): void {
  const kept = vrex.cache.data["/wirelessap/GetRadioInfo"]?.output;
  if (kept) this.setRadios(kept as Parameters<ConnectionRecord["setRadios"]>[0]);
}

function getRouterInfo(this: Connectivity): void {
  if (this.isListening) void this.getRouterInfo();
}

/** Heard while the app is in front. Gives what ends it. */
export function listenInFront(situation: Situation, manager: Connectivity): () => void {
  const { globalEvent } = situation.sandbox;
  document.addEventListener("offline", manager.offline);
  document.addEventListener("online", manager.online);
  const stops = [
    globalEvent.on("listenToWiFiChanges", manager.listenToWiFiChanges),
    globalEvent.on("restartApp", manager.restartApp),
    globalEvent.on("logout", manager.logout),
    globalEvent.on("notifications.childNodeOffline", manager.routerOfflineFromAction),
  ];
  return () => {
    document.removeEventListener("offline", manager.offline);
    document.removeEventListener("online", manager.online);
    for (const stop of stops) stop();
  };
}
