import type { RadioInfo } from "../../corvex-lib/corvex-vrex/actions/wirelessap";
import type { Emitter } from "../../runtime/emitter";
import type { UserCredentials } from "./credentials";
import type { NetworkChangeInfo } from "./networkReports";
import type { NodeNotification } from "./nodes";
import type { OfflineRouter } from "./overlays/dashboardHeralds";
import type { LastGood } from "./state";

/** The global events that connectivity emits or listens to. */
declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    /** An error overlay has opened. */
    "connectivity:error": [];
    /** The phone has no connection, or has one again. */
    offline: [];
    online: [];
    networkChangeStarted: [];
    /** The phone has changed networks, and the route to the router is known again. */
    networkChange: [change?: NetworkChangeInfo];
    networkChangeFinished: [];
    /** A network change during an interruption that the app caused */
    networkChangeDuringInterruption: [change: NetworkChangeInfo];
    /** A network change during a setup, which shows its own screens */
    setupNetworkChange: [change?: NetworkChangeInfo];
    /** Start and stop the tracking of network changes. */
    listenToWiFiChanges: [];
    stopListenToWiFiChanges: [];

    /** A connection error has ended, or the stored sign-in has found the router. */
    "connectivity:clear": [];
    /** The connection is back, and the error overlays are closed. */
    "connectivity:online": [options: Record<string, unknown>, lastGood: LastGood];
    /** A check has not found the router online, or not yet: `connectivity:online` may follow at once. */
    "connectivity:offline": [];

    /** Start and end of an interruption that the app caused by restarting the router or its Wi-Fi */
    uiInterruptionStarted: [];
    uiInterruptionFinished: [];
    /** The phone did not reconnect after a restart or a Wi-Fi change. */
    sideEffectFailToReconnect: [];
    /** Start and end of a setup */
    setupStarted: [];
    setupFinished: [];
    setupShowErrorMessages: [];
    setupHideErrorMessages: [];
    setNodesSetupSerialNumber: [serialNumber?: string];
    /** The Wi-Fi as it is about to be written: the phone will need the new password to get back. */
    radioInfo: [RadioInfo];

    updateCredentials: [fields: UserCredentials];
    /** The app starts over. */
    restartApp: [];
    /** True while a system dialog raises pauses and resumes of its own. */
    stopOnResumeEvent: [stop: boolean];

    /** Opens the help on rejoining a Wi-Fi network. */
    showMeHow: [options?: Record<string, unknown>];
    FATALERROR: [variables: { event: Emitter; hasShownFatalErrorCount: number }];
    /** A push message, or the button of one: a node is offline. */
    "notifications.childNodeOffline": [notification: NodeNotification];
    "notifications.childOfflineFromAction": [];
    /** A push message: a single router is offline. */
    "notifications.routerOffline": [notification: OfflineRouter];
  }
}
