/*
 * Decides what the user sees in each state of the setup: a named screen, a spinner, or a function
 * to run. A screen is either a fixed name or a function that picks one, from the context or from
 * the phone's system. The pickers for `afterSetupWifi` and `setLocation` share `countChildren`,
 * which also writes its result to the context, so working out a screen there changes state.
 * `setLocation` names a screen just for a resumed setup.
 */
import { device } from "../../../runtime/device";
import { getActiveView } from "../../../runtime/screens";
import { local } from "../../../runtime/store";
import { t, text } from "../../../runtime/text/translate";
import type { ScreenName, View, Views } from "../machineViewManager";
import type { SetupContext } from "./context";
import type { State } from "./table";

/**
 * The spinners take this as `text` returns it. `dashboard` passes it through `t` itself, and does
 * so when it runs, not when the module loads.
 */
const message = text("Please wait...");
/**
 * Several states share this one object, so treat it as fixed. `wifiSetupUnblock` spreads it into a
 * new object to add a field without touching the others.
 */
const pleaseWait = { spinner: { message } };

/** An iPhone lets no app turn Bluetooth on. */
const askForBluetooth = (isRequested: boolean): View<SetupContext> => ({
  // A function, so the system is looked up when the screen is wanted and not when the map is
  // built. On iOS the user gets instructions, on other systems the screen for turning Bluetooth
  // on.
  screen: () => (device.os === "ios" ? "howToEnableBluetooth" : "turnOnBluetooth"),
  options: { templateOpts: { isRequested } },
});

/**
 * Stores its answer in `totalChildCount` as well as returning it, so that field is as fresh as the
 * last call. The callers here test just whether it is truthy.
 */
function countChildren(context: SetupContext): number | boolean | undefined {
  // The comparison comes before `||`, so the result is `true` or `childCount`, not a sum. Three
  // children with one errored give `true`; two children that both errored fall back to
  // `childCount`, say 2; with no children and a `childCount` of 0 the result is 0, which counts as
  // none.
  context.totalChildCount = context.children.length > context.erroredChildren.length || context.childCount;
  return context.totalChildCount;
}

/**
 * Returns undefined unless the setup was resumed, so `setLocation` then names no screen. The check
 * of `isChild` comes before `countChildren`, which means that a child's setup leaves
 * `totalChildCount` as it was.
 */
function resumedProgress(context: SetupContext): ScreenName | undefined {
  if (!context.didResume) return undefined;
  if (context.isChild) return "configuringChildren";
  return countChildren(context) ? "newNodeConnect" : "wifiCreatedWait";
}

/**
 * Does nothing if there is no active view or if that view lacks the method. `wifiSetupError` names
 * the same screen as `wifiSetup`, and this call is what adds the notice to it.
 */
function showNodeNotDetected(): void {
  (getActiveView()?.view as { tmpWifiNoDetectionPopup?(): void } | undefined)?.tmpWifiNoDetectionPopup?.();
}

/**
 * An empty entry, as for `enter`, names neither screen nor spinner. `ignoresConnectionErrors` is
 * set to true, set to false or left out, so choose it on purpose when copying an entry:
 * `wifiSetup` sets it and `wifiSetupUnblock` clears it.
 */
export const views: Views<SetupContext, State> = {
  // Entering
  enter: {},
  startSetup: { screen: "startSetup", reopens: true, ignoresConnectionErrors: false },
  helpMePick: { screen: "helpMePick" },
  resume: { screen: "resumeSetup", reopens: true },
  restore: { ignoresConnectionErrors: true },
  resumeJoin: { screen: "configuringChildren" },
  setupLegacy: { screen: "setupRvRouter" },
  findLegacyRouter: { spinner: { title: text("Looking for your router"), message } },
  setupLegacyFail: { screen: "setupRvRouter" },
  startLegacy: { screen: "vantrel_setup", ignoresConnectionErrors: true },
  alreadyConfigured: { screen: "alreadyConfigured" },

  // Preparing
  look: pleaseWait,
  loginToExpandYourNetwork: { screen: "needsToLogin" },
  disconnectConfigured: { screen: "disconnectConfigured" },
  disconnectHelp: { screen: "disconnectHelp" },
  disconnectDiscover: pleaseWait,
  setEula: { screen: "termsAndConditions" },
  isBluetoothEnabled: {},
  requestPermissionMessage: askForBluetooth(true),
  howToEnableBluetooth: { screen: "howToEnableBluetooth", reopens: true },
  turnOnBluetooth: { ...askForBluetooth(false), reopens: true },
  enableBluetooth: { spinner: { title: text("Turning on Bluetooth..."), message } },
  askForBluetooth: { screen: "howToEnableBluetooth", options: { templateOpts: { isRequested: false } } },
  plugIn: { screen: "plugNode" },
  whatIsANode: { screen: "whatIsANode" },
  connectToModem: { screen: "connectModem" },
  moreNodes: { screen: "moreNodes", reopens: true },
  doneBooting: { screen: "doneBooting" },

  // Finding the node
  scanError: { screen: "restartRouter" },
  notFound: { screen: "nodeNotFound" },
  resetWithBack: { screen: "resetWithBack" },
  reset: { screen: "resetNode" },
  childOnly: { screen: "setupMasterFirst" },
  wifiSetup: { screen: "tmpWifiSetup", ignoresConnectionErrors: true },
  wifiSetupCheckConnection: pleaseWait,
  wifiSetupError: { screen: "tmpWifiSetup", ignoresConnectionErrors: true, run: showNodeNotDetected },
  wifiSetupUnblock: { ...pleaseWait, ignoresConnectionErrors: false },
  getSerialNumber: { screen: "checkConnection" },
  getInternetConnectionStatus: {},

  // The account
  createAccount: { screen: "signUp" },
  login: { screen: "login" },
  forgotPassword: { screen: "forgotPassword" },
  addPhoneNumber: { screen: "addPhoneNumber" },
  provision: { screen: "cloudProvisioning", reopens: true },
  setRouterPassword: { screen: "routerPassword" },
  afterSetRouterPassword: pleaseWait,

  // The Wi-Fi and the name
  askToUpgrade: { screen: "askToUpgrade" },
  askToReplace: { screen: "askToReplace" },
  enterWifiSettings: { screen: "wifiSettings" },
  setupWifi: { blocksSpinner: true },
  checkWifiSaved: {},
  connectToNewWifi: { screen: "connectToNewWifi", ignoresConnectionErrors: true },
  connectToNewWifiCheckConnection: pleaseWait,
  connectToNewWifiError: { screen: "connectToNewWifi/showError", reopens: true },
  setupWifiComplete: { screen: "wifiCreated" },
  afterSetupWifi: {
    // Picks by the same count as `resumedProgress`, but does not ask whether the setup was
    // resumed, and shows `configuringChildren` where that one shows `newNodeConnect`.
    screen: (context) => (countChildren(context) ? "configuringChildren" : "wifiCreatedWait"),
  },
  setLocation: { screen: resumedProgress },

  // Children
  vrexScanError: { screen: "restartRouter" },
  waitForRestart: { spinner: { title: text("Waiting for router"), message } },
  setupChildren: { screen: "configuringChildren" },
  setupChildrenError: { screen: "restartRouter" },
  addChild: { screen: "addNode" },
  setupChildError: { screen: "restartRouter" },

  // The end
  success: { screen: "successSetup" },
  troubleshootAddingNodes: { screen: "troubleshootAddingNodes" },
  unsupportedChildren: { screen: "unsupportedChildren" },
  erroredChildren: { screen: "erroredChildren" },
  failedChildren: { screen: "failedChildren" },
  moveNodesBack: { screen: "moveNodesBack" },
  placementTip1: { screen: "placementTip1" },
  placementTip2: { screen: "placementTip2" },
  placementTip3: { screen: "placementTip3" },
  checkFirmware: { spinner: { title: text("Checking for updated firmware...") } },
  findOldNetwork: pleaseWait,
  removeOldNetwork: { screen: "removeOld" },
  removeOldNetworkSend: { spinner: { title: text("Deleting your old network..."), message } },
  disconnectOld: { screen: "disconnectOld" },
  enableAutoUpdate: { spinner: { title: text("Configuring your network..."), message } },
  powerTableGetProperties: pleaseWait,
  powerTableSetup: { screen: "customizePowerTable", ignoresConnectionErrors: true },
  powerTableTransmitRegion: { screen: "vantrel_router_admin/powerTableSettings" },
  welcome: { screen: "diagnostics", ignoresConnectionErrors: false },
  privacyPledge: { screen: "privacyPledge" },
  reportCrashes: { screen: "reportCrashes" },
  setupComplete: { screen: "personalize" },
  dashboard: { run: () => local.set("rootSpinnerText", t(message)) },
};
