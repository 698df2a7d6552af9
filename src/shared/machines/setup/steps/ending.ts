/*
 * Leads from the summary of joined and failed nodes to the dashboard. `success` is the hub: its
 * side screens come back to it, and NEXT goes on to the firmware update, by way of `moveNodesBack`
 * if a child has joined. `afterFirmware` then sends a setup that only added nodes straight to
 * `dashboard`, while a new network passes the old network, automatic updates, the power table and
 * `welcome`. Failed requests lead onward too, so an optional step does not hold up the end.
 * `dashboard` clears `resumeAt`, which stops `saveSetup` from writing, and exits and restarts the
 * app whether `complete` succeeds or fails.
 */
import type { Steps } from "../table";

/**
 * Each screen passes its own state name, which `contactSupport` compares when it has finished. For
 * example, "erroredChildren" leads back to `erroredChildren`, while "troubleshootAddingNodes" has
 * no entry there because it is the fallback. A further screen built with this needs its own entry
 * in that list, or its user comes back to the troubleshooting screen. The parameter is a plain
 * string, so its type does not catch a misspelled name.
 */
const helpWithChildren = (returnTo: string) =>
  ({ on: { HELP: { target: "contactSupport", set: { returnTo } }, BACK: { target: "success" } } }) as const;

/**
 * The power table is optional: if it cannot be selected, its request fails or the user declines
 * it, setup goes on here. A lost connection while sending the region gets here as well, through
 * `connectToNewWifi` with `afterReconnect` set to "welcome".
 */
const welcome = { target: "welcome" } as const;

/** From the finished network to the dashboard */
export const ending = {
  success: {
    set: { resumeAt: "finish", pendingChildren: [], hasRetried: false },
    on: {
      NEXT: [{ guard: "hasChildJoined", target: "moveNodesBack" }, { target: "checkFirmware" }],
      // The phone may be near the next node again.
      ADDMORENODES: { target: "moreNodes", set: { isChild: true, isAddingMore: true, isEnabled: true } },
      TROUBLESHOOTADDINGNODES: { target: "troubleshootAddingNodes" },
      UNSUPPORTEDCHILDREN: { target: "unsupportedChildren", actions: ["listCompatibleNodes"] },
      ERROREDCHILDREN: { target: "erroredChildren" },
      FAILEDCHILDREN: { target: "failedChildren" },
    },
  },
  troubleshootAddingNodes: helpWithChildren("troubleshootAddingNodes"),
  unsupportedChildren: helpWithChildren("unsupportedChildren"),
  erroredChildren: helpWithChildren("erroredChildren"),
  failedChildren: helpWithChildren("failedChildren"),

  moveNodesBack: { on: { FINISHED: { target: "checkFirmware" }, TIPS: { target: "placementTip1" } } },
  placementTip1: { on: { NEXT: { target: "placementTip2" }, BACK: { target: "moveNodesBack" } } },
  placementTip2: { on: { NEXT: { target: "placementTip3" }, BACK: { target: "placementTip1" } } },
  placementTip3: { on: { NEXT: { target: "moveNodesBack" }, BACK: { target: "placementTip2" } } },

  checkFirmware: {
    entry: ["runFirmwareUpdate"],
    on: { FINISHED: { target: "afterFirmware" }, ERROR: { target: "afterFirmware" } },
  },
  afterFirmware: {
    always: [
      // The screens that follow would overwrite the owner's consent and time zone.
      { when: { isAddingNodes: true }, target: "dashboard" },
      { when: { upgradeNetwork: true }, target: "findOldNetwork" },
      { guard: "hasOldName", target: "disconnectOld" },
      { target: "enableAutoUpdate" },
    ],
  },

  findOldNetwork: {
    request: "isOldNetworkInAccount",
    done: [{ guard: "isTrue", target: "removeOldNetwork" }, { target: "disconnectOld" }],
    failed: { target: "disconnectOld" },
  },
  removeOldNetwork: { on: { YES: { target: "removeOldNetworkSend" }, NO: { target: "disconnectOld" } } },
  removeOldNetworkSend: {
    request: "removeOldNetwork",
    done: { target: "disconnectOld" },
    failed: { target: "disconnectOld", actions: ["tellOldNetworkStays"] },
  },
  disconnectOld: { on: { NEXT: { target: "enableAutoUpdate" } } },

  enableAutoUpdate: {
    request: "enableAutoUpdate",
    done: { target: "powerTableGetProperties" },
    failed: { target: "powerTableGetProperties" },
  },
  powerTableGetProperties: {
    request: "isPowerTableSelectable",
    done: [{ guard: "isTrue", target: "powerTableSetup" }, welcome],
    failed: welcome,
  },
  powerTableSetup: { on: { CUSTOMIZE: { target: "powerTableTransmitRegion" }, DECLINE: welcome } },
  powerTableTransmitRegion: {
    on: {
      DONE: welcome,
      RECONNECT: { target: "connectToNewWifi", set: { afterReconnect: "welcome" } },
      BACK: { target: "powerTableSetup" },
    },
  },

  welcome: {
    on: {
      NEXT: { target: "setupComplete" },
      PRIVACYPLEDGE: { target: "privacyPledge" },
      REPORTCRASHES: { target: "reportCrashes" },
    },
  },
  privacyPledge: { on: { NEXT: welcome, BACK: welcome } },
  reportCrashes: { on: { BACK: welcome } },
  setupComplete: { on: { DASHBOARD: { target: "dashboard" } } },
  dashboard: {
    set: { resumeAt: undefined },
    request: "complete",
    done: { target: "idle", actions: ["exit", "restartApp"] },
    failed: { target: "idle", actions: ["exit", "restartApp"] },
  },
} satisfies Steps;
