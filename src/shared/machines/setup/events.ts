import type { SetupContext } from "./context";

export type SetupEvent =
  // The ways in and out
  | "DISCOVER"
  | "START"
  | "STARTNIMBRA"
  | "STARTMESH"
  | "CHILD"
  | "LEGACY"
  | "RESUME"
  | "EXITSETUP"
  | "QUITSETUP"
  | "HOME"
  | "DASHBOARD"
  // From sub-machines
  | "FINISHED"
  | "ERROR"
  // From the popup "Router Disconnected"
  | "CHECKLOCALROUTER"
  // From many screens
  | "NEXT"
  | "BACK"
  | "DONE"
  | "HELP"
  | "YES"
  | "NO"
  | "ACCEPT"
  | "DECLINE"
  | "SAVE"
  | "TRYAGAIN"
  // On the way to the node
  | "DISCONNECTCONFIGURED"
  | "WITHOUTBLUETOOTH"
  | "SCAN"
  | "RESETWITHBACK"
  | "CALL"
  | "WIRING"
  | "WIFISETUP"
  | "SETUPLEGACY"
  // The account. The last three come from links in error messages, and from the password screen's announcement.
  | "LOGIN"
  | "CREATEACCOUNT"
  | "FORGOTPASSWORD"
  | "ADDPHONE"
  | "ADMINLOGIN"
  | "signup"
  | "signUp"
  | "setRouterPassword"
  // Children and the end
  | "SETUPCHILD"
  | "ADDMORENODES"
  | "TROUBLESHOOTADDINGNODES"
  | "UNSUPPORTEDCHILDREN"
  | "ERROREDCHILDREN"
  | "FAILEDCHILDREN"
  | "TIPS"
  | "CUSTOMIZE"
  | "RECONNECT"
  | "PRIVACYPLEDGE"
  | "REPORTCRASHES";

/** The events of `setupMachine.event` */
export type SetupAnnouncements = {
  /** Both answer `DISCOVER`: a setup runs or can be resumed, or none does. */
  READY: [];
  DEFAULT: [];
  enterSetup: [];
  exitSetup: [];
  SETUPCOMPLETE: [];
  QUITRESUME: [];
  FINISHDISCOVER: [];
  setupLegacyFail: [];
  /** The internet check or the link to the account has ended: their screens say so. */
  finished: [SetupContext];
  error: [SetupContext];
  /** From a screen: a flow outside the machine takes the screens for a while. */
  pauseSetup: [];
  /** From the code screen: the sign-in that setup waits for is complete. */
  signedInWithCode: [];
  /** From a screen: the node has accepted this admin password. */
  setRouterPassword: [adminPassword: string];
};

declare module "../../../runtime/globalEvent" {
  interface GlobalEvents {
    /** Leaves setup for the sign-in. */
    EXITSETUP: [];
  }
}
