/*
 * Lists the setup screens as four tours, each with the machine state that its screen is told of.
 * The machines do not run here: `statesOf` turns each machine's table into a function that makes a
 * row from a state's name, and the rows pair these with screen paths. All machines share one
 * context, filled with hostile names, so that long text and markup reach the screens. Everything
 * is built when the module loads, and the tours only hold the resulting data.
 */
import { table as firmwareTable } from "../../src/shared/machines/firmwareUpdateMachine/table";
import { table as lineTable } from "../../src/shared/machines/internetCheckMachine/table";
import { table as lightTable } from "../../src/shared/machines/lightMachine/table";
import { table as permissionsTable } from "../../src/shared/machines/permissionsMachine/table";
import { table as scanTable } from "../../src/shared/machines/scanMachine/table";
import { freshSetupContext } from "../../src/shared/machines/setup/context";
import { table as setupTable } from "../../src/shared/machines/setup/table";
import { table as childTable } from "../../src/shared/machines/setupChildMachine/table";
import { table as locationTable } from "../../src/shared/machines/setupLocationMachine/table";
import { table as wifiTable } from "../../src/shared/machines/setupWifiMachine/table";
import { table as wiringTable } from "../../src/shared/machines/wiringMachine/table";
import { hostile, hostileSsid } from "./hostileHome";
import { statesOf, type Tour } from "./row";

/**
 * One node stands for the device, the parent and any children. Its names are built to strain a
 * screen: `hostile("Room", 32)` starts with 12 characters of tag, quotes and name, and is padded
 * with 20 letters W to 32. The layout check reports the tag if it ever becomes an element, and
 * takes a text with four W in a row for a chosen name, which may end in an ellipsis. The model and
 * serial numbers are ordinary, so they get no such allowance.
 */
const node = {
  modelNumber: "QX300",
  serialNumber: "47A1C0004001",
  deviceLocation: hostile("Room", 32),
  ssid: hostileSsid,
  passphrase: hostile("key", 63),
};
/**
 * Later keys win, so these three replace whatever the fresh context holds under the same names.
 * `device` and `parent` are the same object, and rows copy the context only at its top level: a
 * change to `node` in one place would show in every row.
 */
const context = { ...freshSetupContext(), device: node, parent: node, currentWifi: hostileSsid };

/**
 * Each function takes only the state names of its own table, so a misspelt or renamed state fails
 * the type check. The events of a row are those of the whole machine together with those of the
 * state, each name once. A second argument is laid over the shared context:
 * `setup("erroredChildren", { erroredChildren: [node] })` changes that one key and keeps the rest.
 */
const setup = statesOf(setupTable, context);
const wiring = statesOf(wiringTable, context);
const permissions = statesOf(permissionsTable, context);
const line = statesOf(lineTable, context);
const wifi = statesOf(wifiTable, context);
const location = statesOf(locationTable, context);
const child = statesOf(childTable, context);
/**
 * The shared context is not given a colour here, so the rows for a particular light add `color`
 * themselves.
 */
const light = statesOf(lightTable, context);
const firmware = statesOf(firmwareTable, context);
const scan = statesOf(scanTable, context);
/** For the screens that no machine's state shows */
const unused = setup("helpMePick");

/**
 * `as const` keeps the scene's name as a literal type instead of widening it to string. The four
 * tours share this object, so it must not be changed for one of them.
 */
const start = { scene: "newHomePluggedIn" } as const;

/**
 * A path and its state often differ in name, as `setupMasterFirst` and `childOnly` do, and a tour
 * may mix machines: `errorTooManyCables` takes its state from the scan table among rows of the
 * line's. Look the state up in the table rather than deriving it from the path. An empty row
 * simply opens its path, without a machine. `satisfies` checks each path and row against `Tour`
 * but keeps the exact keys in the type. The rows of one tour are opened in the same start of the
 * app, so a new screen belongs in a tour whose start suits it.
 */
export const setupTours = {
  "setup: finding the node": {
    start,
    rows: {
      "vantrel_nodes_setup/startSetup": setup("startSetup"),
      "vantrel_nodes_setup/helpMePick": setup("helpMePick"),
      "vantrel_nodes_setup/whatIsANode": setup("whatIsANode"),
      "vantrel_nodes_setup/setupMasterFirst": setup("childOnly"),
      "vantrel_nodes_setup/homekitCompatibilityWarning": unused,
      "vantrel_nodes_setup/chooseSetup": wiring("previousInternet"),
      "vantrel_nodes_setup/unplugRouterAddition": wiring("unplugRouter"),
      "vantrel_nodes_setup/resumeSetup": setup("resume"),
      "vantrel_nodes_setup/setupRvRouter": setup("setupLegacy"),
      "vantrel_nodes_setup/alreadyConfigured": setup("alreadyConfigured"),
      "vantrel_nodes_setup/askToUpgrade": setup("askToUpgrade"),
      "vantrel_nodes_setup/removeOld": setup("removeOldNetwork"),
      "vantrel_nodes_setup/disconnectConfigured": setup("disconnectConfigured"),
      "vantrel_nodes_setup/disconnectHelp": setup("disconnectHelp"),
      "vantrel_nodes_setup/disconnectOld": setup("disconnectOld"),
      "vantrel_nodes_setup/askToReplace": setup("askToReplace"),
      "vantrel_nodes_setup/nodeAlreadyConfigured": unused,
      "vantrel_nodes_setup/grantPermissions": permissions("requestLocationMessage"),
      "vantrel_nodes_setup/permissionsWaitForUser": permissions("waitForUser"),
      "vantrel_nodes_setup/turnOnBluetooth": setup("turnOnBluetooth"),
      "vantrel_nodes_setup/howToEnableBluetooth": setup("howToEnableBluetooth"),
      "vantrel_nodes_setup/reportCrashes": setup("reportCrashes"),
      "vantrel_nodes_setup/privacyPledge": setup("privacyPledge"),
      "vantrel_nodes_setup/privacyPledgeWelcome": permissions("privacyPledge"),
      "vantrel_nodes_setup/termsAndConditions": setup("setEula"),
      "vantrel_nodes_setup/plugNode": setup("plugIn"),
      "vantrel_nodes_setup/moreNodes": setup("moreNodes"),
      "vantrel_nodes_setup/doneBooting": setup("doneBooting"),
      "vantrel_nodes_setup/searchNode": scan("startScan"),
      "vantrel_nodes_setup/resetNode": setup("reset"),
      "vantrel_nodes_setup/resetWithBack": setup("resetWithBack"),
      "vantrel_nodes_setup/restartRouter": setup("scanError"),
      "vantrel_nodes_setup/addNode": setup("addChild"),
      "vantrel_nodes_setup/nodeNotFound": setup("notFound"),
    },
  },
  "setup: account, Wi-Fi and children": {
    start,
    rows: {
      "vantrel_nodes_setup/login": setup("login"),
      "vantrel_nodes_setup/signUp": setup("createAccount"),
      "vantrel_nodes_setup/forgotPassword": setup("forgotPassword"),
      "vantrel_nodes_setup/addPhoneNumber": setup("addPhoneNumber"),
      "vantrel_nodes_setup/needsToLogin": setup("loginToExpandYourNetwork"),
      "vantrel_nodes_setup/cloudProvisioning": setup("provision"),
      "vantrel_nodes_setup/callSupport": line("callSupport"),
      "vantrel_nodes_setup/checkCloudFail": line("checkCloudFail"),
      "vantrel_nodes_setup/cloudUnavailable": line("cloudUnavailable"),
      "vantrel_nodes_setup/wifiSettings": setup("enterWifiSettings"),
      "vantrel_nodes_setup/routerPassword": setup("setRouterPassword"),
      "vantrel_nodes_setup/tmpWifiSetup": setup("wifiSetup"),
      "vantrel_nodes_setup/connectToNewWifi": setup("connectToNewWifi"),
      "vantrel_nodes_setup/newNodeConnect": wifi("getRadioInfo"),
      "vantrel_nodes_setup/wifiCreated": { ...setup("setupWifiComplete"), stays: "it moves on by itself" },
      "vantrel_nodes_setup/wifiCreatedWait": setup("afterSetupWifi"),
      "vantrel_nodes_setup/configuringChildren": setup("resumeJoin"),
      "vantrel_nodes_setup/nodeLocation": location("setLocation"),
      "vantrel_nodes_setup/newNodeLocation": location("customLocation"),
      "vantrel_nodes_setup/placementTip": child("placementTip"),
      "vantrel_nodes_setup/moveNodesBack": setup("moveNodesBack"),
      "vantrel_nodes_setup/placementTip1": setup("placementTip1"),
      "vantrel_nodes_setup/placementTip2": setup("placementTip2"),
      "vantrel_nodes_setup/placementTip3": setup("placementTip3"),
      "vantrel_nodes_setup/unsupportedChildren": setup("unsupportedChildren", {
        unsupportedChildren: [node],
        compatibleNodes: [node],
      }),
      "vantrel_nodes_setup/erroredChildren": setup("erroredChildren", { erroredChildren: [node] }),
      "vantrel_nodes_setup/failedChildren": setup("failedChildren", {
        erroredChildren: [node],
        hasFailedChildren: true,
      }),
      "vantrel_nodes_setup/troubleshootAddingNodes": setup("troubleshootAddingNodes"),
    },
  },
  "setup: lights and the end": {
    start,
    rows: {
      "vantrel_nodes_setup/helpLightSelectColor": light("chooseColor"),
      "vantrel_nodes_setup/helpLightState": light("blue", { color: "blue" }),
      "vantrel_nodes_setup/helpLightIsBlinking": light("blueBlinking", { color: "blue" }),
      "vantrel_nodes_setup/helpLightIsSolid": light("blueSolid", { color: "blue" }),
      "vantrel_nodes_setup/nodeBlink": unused,
      "vantrel_nodes_setup/checkNodePlacementBootUp": unused,
      "vantrel_nodes_setup/plugNodeNth": unused,
      "vantrel_nodes_setup/configurePrimaryNode": unused,
      "vantrel_nodes_setup/successSetup": setup("success", { children: [node], validChildren: [node] }),
      "vantrel_nodes_setup/firmwareUpdateAvailable": firmware("setupUpdateIsAvailable"),
      "vantrel_nodes_setup/customizePowerTable": setup("powerTableSetup"),
      "vantrel_nodes_setup/diagnostics": setup("welcome"),
      "vantrel_nodes_setup/personalize": setup("setupComplete"),
      "vantrel_nodes_setup/restartNode": {},
      "vantrel_nodes_setup/connectToNetworkInitial": {},
      "vantrel_nodes_setup/startOver": {},
    },
  },
  "setup: the line": {
    start,
    rows: {
      "vantrel_nodes_setup/avoidHiding": wiring("avoidHiding"),
      "vantrel_nodes_setup/cannotConnect": line("ispSettings"),
      "vantrel_nodes_setup/checkConnection": setup("getSerialNumber"),
      "vantrel_nodes_setup/checkModemConnection": line("getWanStatus"),
      "vantrel_nodes_setup/checkWiring": line("wiring"),
      "vantrel_nodes_setup/chooseRouterType": wiring("chooseRouterType"),
      "vantrel_nodes_setup/connectModem": setup("connectToModem"),
      "vantrel_nodes_setup/errorNoCables": line("unplugged"),
      "vantrel_nodes_setup/errorNotInternetPort": line("errorNotInternetPort"),
      "vantrel_nodes_setup/errorSwapPorts": line("errorSwapPorts"),
      "vantrel_nodes_setup/errorTooManyCables": scan("errorTooManyCables"),
      "vantrel_nodes_setup/explainDifference": wiring("explainDifference"),
      "vantrel_nodes_setup/extraCable": line("extraCable"),
      "vantrel_nodes_setup/identifyModem": line("modemIdentify"),
      "vantrel_nodes_setup/ipAddressModal": line("ispSettingsWhatIsIP"),
      "vantrel_nodes_setup/lightsStillOn": line("modemLightsOn"),
      "vantrel_nodes_setup/placeInTheOpen": wiring("placeInTheOpen"),
      "vantrel_nodes_setup/pppoeDetected": line("ispSettingsPPPOE"),
      "vantrel_nodes_setup/restartModem": line("modemRestart"),
      "vantrel_nodes_setup/restartModemStep1": line("modemUnplug"),
      "vantrel_nodes_setup/restartModemStep2": line("modemLightsOff"),
      "vantrel_nodes_setup/restartModemStep3": line("modemPlugin"),
      "vantrel_nodes_setup/restartModemStep4": unused,
      "vantrel_nodes_setup/staticIP": line("ispSettingsStatic"),
      "vantrel_nodes_setup/troubleshootModem": line("modemUnableToConnect"),
      "vantrel_nodes_setup/vlanModal": unused,
      "vantrel_nodes_setup/wanBehindRouter": unused,
      "vantrel_nodes_setup/wanNotDetected": unused,
    },
  },
} satisfies Record<string, Tour>;
