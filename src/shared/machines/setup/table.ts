/*
 * Joins seven groups of states into the single table of the setup machine, which starts in `idle`.
 * The groups are spread into one object, so a state name that occurred in two of them would
 * silently keep the later group's entry. Guards and actions appear here as plain names, such as
 * `isRunning`, and `parts` is imported for its type alone, so this module loads none of its code.
 * Three events stand outside the states: two need `isRunning` and lead to a state, while
 * `CHECKLOCALROUTER` runs an action and names no target.
 */
import type { TableOf } from "../../../runtime/machine";
import type { SetupContext } from "./context";
import type { SetupEvent } from "./events";
import type { parts } from "./parts";
import { account } from "./steps/account";
import { children } from "./steps/children";
import { ending } from "./steps/ending";
import { entering } from "./steps/entering";
import { findingNode } from "./steps/findingNode";
import { preparing } from "./steps/preparing";
import { wifi } from "./steps/wifi";

/**
 * The headings match the step groups that are spread into `table`. `views.ts` keys its map by this
 * same union, so a renamed state has to change there too. A state needs no view: `idle`, `search`
 * and `scan`, for example, have none.
 */
export type State =
  // entering
  | "idle"
  | "enter"
  | "startSetup"
  | "helpMePick"
  | "backToStart"
  | "resume"
  | "restore"
  | "resumeStep"
  | "resumeProvision"
  | "findParentAgain"
  | "resumeJoin"
  | "setupLegacy"
  | "findLegacyRouter"
  | "setupLegacyFail"
  | "startLegacy"
  | "alreadyConfigured"
  | "leave"
  | "leaveForSignIn"
  | "quit"
  // preparing
  | "look"
  | "loginToExpandYourNetwork"
  | "disconnectConfigured"
  | "disconnectHelp"
  | "disconnectDiscover"
  | "permissions"
  | "readCurrentWifi"
  | "setEula"
  | "isBluetoothEnabled"
  | "requestPermissionMessage"
  | "howToEnableBluetooth"
  | "turnOnBluetooth"
  | "enableBluetooth"
  | "askForBluetooth"
  | "afterBluetooth"
  | "plugIn"
  | "whatIsANode"
  | "connectToModem"
  | "moreNodes"
  | "doneBooting"
  // findingNode
  | "search"
  | "scan"
  | "checkBluetooth"
  | "scanError"
  | "notFound"
  | "resetWithBack"
  | "reset"
  | "contactSupport"
  | "childOnly"
  | "wiringFlow"
  | "wifiSetup"
  | "wifiSetupCheckConnection"
  | "wifiSetupError"
  | "wifiSetupUnblock"
  | "getSerialNumber"
  | "getInternetConnectionStatus"
  | "internetConnected"
  // account
  | "createAccount"
  | "login"
  | "forgotPassword"
  | "addPhoneNumber"
  | "provision"
  | "linked"
  | "provisionError"
  | "withoutAccount"
  | "setRouterPassword"
  | "afterSetRouterPassword"
  // wifi
  | "askWifi"
  | "askToUpgrade"
  | "askToReplace"
  | "enterWifiSettings"
  | "setupWifi"
  | "checkWifiSaved"
  | "wifiNotSaved"
  | "connectToNewWifi"
  | "connectToNewWifiCheckConnection"
  | "connectToNewWifiError"
  | "reconnected"
  | "setupWifiComplete"
  | "afterSetupWifi"
  | "setLocation"
  | "setLocationError"
  | "afterSetLocation"
  // children
  | "findChildren"
  | "vrexScanError"
  | "waitForRestart"
  | "nextChild"
  | "setupChildren"
  | "setupChildrenError"
  | "addChild"
  | "joinOne"
  | "setupChildError"
  // ending
  | "success"
  | "troubleshootAddingNodes"
  | "unsupportedChildren"
  | "erroredChildren"
  | "failedChildren"
  | "moveNodesBack"
  | "placementTip1"
  | "placementTip2"
  | "placementTip3"
  | "checkFirmware"
  | "afterFirmware"
  | "findOldNetwork"
  | "removeOldNetwork"
  | "removeOldNetworkSend"
  | "disconnectOld"
  | "enableAutoUpdate"
  | "powerTableGetProperties"
  | "powerTableSetup"
  | "powerTableTransmitRegion"
  | "welcome"
  | "privacyPledge"
  | "reportCrashes"
  | "setupComplete"
  | "dashboard";

/**
 * Ties the context, state names, events and parts together in one place. `Steps` is derived from
 * it as a Partial, so a group of states can be typed by itself without listing the states of the
 * other groups.
 */
type Table = TableOf<SetupContext, State, SetupEvent, typeof parts>;

/** Some of the table's states */
export type Steps = Partial<Table["states"]>;

/** From a node in its box to the dashboard. The files in `steps/` follow one another as they stand here. */
export const table: Table = {
  id: "setupMachine",
  initial: "idle",
  states: { ...entering, ...preparing, ...findingNode, ...account, ...wifi, ...children, ...ending },
  on: {
    EXITSETUP: { guard: "isRunning", target: "leaveForSignIn" },
    QUITSETUP: { guard: "isRunning", target: "quit" },
    CHECKLOCALROUTER: { actions: ["checkLocalRouter"] },
  },
};
