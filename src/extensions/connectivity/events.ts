import type { RadioInfo } from "../../corvex-lib/corvex-vrex/actions/wirelessap";
import type { Emitter } from "../../runtime/emitter";
import type { UserCredentials } from "./credentials";
import type { NetworkChangeInfo } from "./networkReports";
import type { NodeNotification } from "./nodes";
import type { LastGood } from "./state";

/** What connectivity hears and tells. */
declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    /** An overlay has begun to say that something cannot be reached. */
    "connectivity:error": [];
    /** The phone has no connection, or has one again. */
    offline: [];
    online: [];
    networkChangeStarted: [];
    /** The phone has moved, and the way to the router is known again. */
    networkChange: [change?: NetworkChangeInfo];
    networkChangeFinished: [];
    /** The same while the app itself has cut the phone off */
    networkChangeDuringInterruption: [change: NetworkChangeInfo];
    /** The same during a setup, which minds its own screens */
    setupNetworkChange: [change?: NetworkChangeInfo];
    /** Connectivity follows the phone from network to network, or leaves off doing so. */
    listenToWiFiChanges: [];
    stopListenToWiFiChanges: [];

    /** A connection error has ended. */
    "connectivity:clear": [];
    /** Nothing lies over the screens any more: what could not be reached is there again. */
    "connectivity:online": [options: Record<string, unknown>, lastGood: LastGood];
    /** A check has not found the router online, or not yet: `connectivity:online` may follow at once. */
    "connectivity:offline": [];

    /** The app itself cuts the phone off, by a restart of the router or of its Wi-Fi, from the one to the other. */
    uiInterruptionStarted: [];
    uiInterruptionFinished: [];
    /** A restart or a change of the Wi-Fi has not brought the phone back. */
    sideEffectFailToReconnect: [];
    /** A setup runs from the one to the other. */
    setupStarted: [];
    setupFinished: [];
    setupShowErrorMessages: [];
    setupHideErrorMessages: [];
    setNodesSetupSerialNumber: [serialNumber?: string];
    /** The Wi-Fi as it is about to be written: the phone will need the new password to get back. */
    radioInfo: [RadioInfo];

    updateCredentials: [fields: UserCredentials];
    /** A user has signed in, and the start-up reads are done. */
    login: [];
    logout: [];
    /** The app starts over. */
    restartApp: [];
    /** True while a system dialog raises pauses and resumes of its own. */
    stopOnResumeEvent: [stop: boolean];

    /** How to get the phone back to a Wi-Fi, as help */
    showMeHow: [options?: Record<string, unknown>];
    FATALERROR: [variables: { event: Emitter; hasShownFatalErrorCount: number }];
    /** A push message, or the button of one: a node is offline. */
    "notifications.childNodeOffline": [notification: NodeNotification];
    "notifications.childOfflineFromAction": [];
  }
}
