import type { MachineTransition } from "../../runtime/machine";
import { screen } from "../../runtime/screenPaths";

/** A machine opens these. The first script holds this file, so their common prefix is written once. */
const driven = [
  // start
  "startSetup",
  "helpMePick",
  "whatIsANode",
  "setupMasterFirst",
  "homekitCompatibilityWarning",
  "chooseSetup",
  "unplugRouterAddition",
  "resumeSetup",
  "setupRvRouter",
  // oldNetwork
  "alreadyConfigured",
  "askToUpgrade",
  "removeOld",
  "disconnectConfigured",
  "disconnectHelp",
  "disconnectOld",
  "askToReplace",
  "nodeAlreadyConfigured",
  // permissions
  "grantPermissions",
  "permissionsWaitForUser",
  "turnOnBluetooth",
  "howToEnableBluetooth",
  "reportCrashes",
  "privacyPledge",
  "privacyPledgeWelcome",
  "termsAndConditions",
  // plugIn
  "plugNode",
  "moreNodes",
  "doneBooting",
  "searchNode",
  "resetNode",
  "resetWithBack",
  "restartRouter",
  "addNode",
  "nodeNotFound",
  // account
  "login",
  "signUp",
  "forgotPassword",
  "addPhoneNumber",
  "needsToLogin",
  "cloudProvisioning",
  "callSupport",
  "checkCloudFail",
  "cloudUnavailable",
  // wifi
  "wifiSettings",
  "routerPassword",
  "tmpWifiSetup",
  "connectToNewWifi",
  "newNodeConnect",
  "wifiCreated",
  "wifiCreatedWait",
  // child
  "configuringChildren",
  "nodeLocation",
  "newNodeLocation",
  "placementTip",
  "moveNodesBack",
  "placementTip1",
  "placementTip2",
  "placementTip3",
  "unsupportedChildren",
  "erroredChildren",
  "failedChildren",
  "troubleshootAddingNodes",
  // light
  "helpLightSelectColor",
  "helpLightState",
  "helpLightIsBlinking",
  "helpLightIsSolid",
  "nodeBlink",
  "checkNodePlacementBootUp",
  "plugNodeNth",
  "configurePrimaryNode",
  // finish
  "successSetup",
  "firmwareUpdateAvailable",
  "customizePowerTable",
  "diagnostics",
  "personalize",
  // line
  "avoidHiding",
  "cannotConnect",
  "checkConnection",
  "checkModemConnection",
  "checkWiring",
  "chooseRouterType",
  "connectModem",
  "errorNoCables",
  "errorNotInternetPort",
  "errorSwapPorts",
  "errorTooManyCables",
  "explainDifference",
  "extraCable",
  "identifyModem",
  "ipAddressModal",
  "lightsStillOn",
  "placeInTheOpen",
  "pppoeDetected",
  "restartModem",
  "restartModemStep1",
  "restartModemStep2",
  "restartModemStep3",
  "restartModemStep4",
  "staticIP",
  "troubleshootModem",
  "vlanModal",
  "wanBehindRouter",
  "wanNotDetected",
] as const;

type Driven = Record<`vantrel_nodes_setup/${(typeof driven)[number]}`, { machine?: MachineTransition }>;

const screens = {
  ...(Object.fromEntries(driven.map((key) => [`vantrel_nodes_setup/${key}`, screen()])) as Driven),
  "vantrel_nodes_setup/restartNode": screen(),
  "vantrel_nodes_setup/connectToNetworkInitial": screen<{
    navigateTowards?: string;
    connectToMainWifi?: boolean;
    afterPlugNthNode?: boolean;
  }>(),
  "vantrel_nodes_setup/startOver": screen<{ next?(): void }>(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
