/*
 * Holds wording and pictures as plain data, keyed first by screen and then by kind of product:
 * nimbra, mesh or router. The nimbra branch speaks of nodes, while the mesh branch calls the
 * device a router, so its wording often equals that of the router branch. Two entries,
 * routerDetails and PNO_000, have no router branch. The constants above the export are objects
 * that several branches share, and every text call runs once, when the module loads.
 */
import routerPicture from "../../../assets/products/router.svg";
import { text } from "../../../runtime/text/translate";
import { meshRouterPictures, nodePictures } from "../pictures";

/**
 * Spread into both branches of PNO_000, because the modem is restarted the same way whichever
 * product stands behind it. The keys carry Modem in their names so that they don't collide with
 * txtRestart and txtRestartBody, which tell the user to restart the node or router. The spread
 * comes first there, so a key of the same name written after it would win.
 */
const restartModem = {
  txtRestartModem: text("Restart your modem"),
  txtRestartModemBody: text(
    "Unplug your modem, wait 10 seconds, and plug it back in. If it has a battery, take that out for the same time.",
  ),
};

// A mesh whose model is newer than this app counts as a single router.
const routerAdministration = {
  txtScreenInfo: text(
    "Here you can change your password, keep your router up to date and restart your network. You also decide whether your router may send us this information:",
  ),
};
/**
 * One object serves all three products in CNO_010, so a change made to it in place would show in
 * each of them. The key names recur in PNO_000 with other meanings: there txtRestart is an
 * instruction, "Restart your node", while here it reports progress. PNO_000 also waits for a
 * router in its mesh branch, which is why the two are not shared.
 */
const missingNode = { txtWaiting: text("Waiting for node"), txtRestart: text("Trying to reconnect...") };

/** Administration, restarts and troubleshooting. */
export const care = {
  DIALOG_REBOOT: {
    nimbra: {
      txtReboot: text(
        "Your nodes will restart. Wi-Fi will be off for a few minutes, then everything reconnects by itself.",
      ),
    },
    mesh: {
      txtReboot: text(
        "Your router will restart. Wi-Fi will be off for a few minutes, then everything reconnects by itself.",
      ),
    },
    router: {
      txtReboot: text(
        "Your router will restart. Wi-Fi will be off for a few minutes, then everything reconnects by itself.",
      ),
    },
  },
  ADM_102: {
    nimbra: {
      txtScreenInfo: text(
        "Here you can change your password, keep your nodes up to date and restart your network. You also decide whether your nodes may send us this information:",
      ),
    },
    mesh: routerAdministration,
    router: routerAdministration,
  },
  ADM_103: {
    nimbra: {
      txtTitle: text("Restart required"),
      txtSubTitle: text("Changing your region requires restarting your nodes."),
    },
    mesh: {
      txtTitle: text("Restart required"),
      txtSubTitle: text("Changing your region requires restarting your router."),
    },
    router: {
      txtTitle: text("Restart required"),
      txtSubTitle: text("Changing your region requires restarting your router."),
    },
  },
  ADM_310: {
    nimbra: {
      txtConfirmation: text("Your nodes will restart, and Wi-Fi will be off for a few minutes."),
    },
    mesh: {
      txtConfirmation: text("Your router will restart, and Wi-Fi will be off for a few minutes."),
    },
    router: {
      txtConfirmation: text("Your router will restart, and Wi-Fi will be off for a few minutes."),
    },
  },
  routerDetails: {
    nimbra: { txtSeriesModel: text("{seriesModel} Series") },
    mesh: { txtSeriesModel: text("{seriesModel} Series") },
  },
  TBS_001: {
    nimbra: {
      txtHeader: text("Let's check your cables"),
      txtBody1: text(
        "Make sure the cable between your modem and your node is plugged in firmly at both ends.",
      ),
      txtBody2: text("Both need power too: a light should be on."),
      imageLabels: { txtDevice: text("Node") },
    },
    mesh: {
      txtHeader: text("Let's check your cables"),
      txtBody1: text(
        "Make sure the cable between your modem and your router is plugged in firmly at both ends.",
      ),
      txtBody2: text("Both need power too: a light should be on."),
      imageLabels: { txtDevice: text("Router") },
    },
    router: {
      txtHeader: text("Let's check your cables"),
      txtBody1: text(
        "Make sure the cable between your modem and your router is plugged in firmly at both ends.",
      ),
      txtBody2: text("Both need power too: a light should be on."),
      imageLabels: { txtDevice: text("Router") },
    },
  },
  PNO_000: {
    nimbra: {
      ...restartModem,
      txtBody: text("Is the light on your node red?"),
      txtRestart: text("Restart your node"),
      txtRestartBody: text("Unplug your node, wait 10 seconds, and plug it back in."),
      txtWaiting: text("Waiting for node"),
    },
    mesh: {
      ...restartModem,
      txtBody: text("Is the light on your router red?"),
      txtRestart: text("Restart your router"),
      txtRestartBody: text("Unplug your router, wait 10 seconds, and plug it back in."),
      txtWaiting: text("Waiting for router"),
    },
  },
  /** What is missing here is a node, whatever heads the mesh. */
  CNO_010: { nimbra: missingNode, mesh: missingNode, router: missingNode },
  LPC_100: {
    nimbra: nodePictures,
    mesh: meshRouterPictures,
    router: { imgProduct: routerPicture },
  },
};
