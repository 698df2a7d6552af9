/*
 * Gives the new parent its Wi-Fi, gets the phone back onto it and then names the node. `askWifi`
 * offers to transfer or replace existing settings where that is possible and otherwise asks for
 * new ones; `setupWifi` sends them. If the phone loses the node, `afterReconnect` holds the state
 * to go to once the parent answers again, so it must be set before `connectToNewWifi` is entered.
 * `setLocation` serves the parent and each child, and `afterSetLocation` chooses between pending
 * children, adding one by hand and the end.
 */
import type { Steps } from "../table";

/**
 * Also the way on after settings that were not saved. BACK on that screen works only if
 * `canUpgrade` or `canReplace` holds, because `askWifi` would otherwise lead straight back to it.
 */
const ownSettings = { target: "enterWifiSettings" } as const;
/**
 * NEXT can be repeated without limit. A node that answers as parent leads to `reconnected`, one
 * that answers otherwise has not taken the settings, and no answer shows the error screen with the
 * same NEXT.
 */
const checkConnection = { on: { NEXT: { target: "connectToNewWifiCheckConnection" } } } as const;
/**
 * Replaces the "setupWifiComplete" that `setupWifi` has left in `afterReconnect`. Without it,
 * `reconnected` would go through `setupWifiComplete` again, which sets `resumeAt` back to "name",
 * and `afterSetupWifi` would clear `isChild` even while a child is being named.
 */
const nameOnceBack = { target: "connectToNewWifi", set: { afterReconnect: "setLocation" } } as const;

/** The new Wi-Fi, the phone's way onto it, and a node's name */
export const wifi = {
  askWifi: {
    set: { resumeAt: "wifi", confirmUpgrade: false, confirmReplace: false, hasSentWifi: false },
    always: [
      { guard: "canUpgrade", target: "askToUpgrade" },
      { guard: "canReplace", target: "askToReplace" },
      ownSettings,
    ],
  },
  askToUpgrade: {
    entry: ["offerStoredWifi"],
    on: {
      YES: { target: "setupWifi", set: { confirmUpgrade: true }, actions: ["announceWifi"] },
      NO: { ...ownSettings, actions: ["forgetWifi"] },
    },
  },
  askToReplace: {
    on: {
      YES: { target: "setupWifi", set: { confirmReplace: true }, actions: ["announceWifi"] },
      NO: ownSettings,
    },
  },
  enterWifiSettings: {
    on: {
      SAVE: { target: "setupWifi" },
      BACK: [
        { guard: "canUpgrade", target: "askWifi", set: { hasWifiSaveFailed: false } },
        { guard: "canReplace", target: "askWifi", set: { hasWifiSaveFailed: false } },
      ],
    },
  },

  setupWifi: {
    set: { hasSentWifi: true, hasWifiSaveFailed: false, afterReconnect: "setupWifiComplete" },
    entry: ["runWifi"],
    on: {
      FINISHED: [
        { guard: "didFailToReconnect", target: "connectToNewWifi" },
        { target: "setupWifiComplete" },
      ],
      ERROR: [{ guard: "wasAnswerLost", target: "checkWifiSaved" }, { target: "wifiNotSaved" }],
    },
  },
  /** The node may have taken the settings although its answer never came. */
  checkWifiSaved: {
    request: "readParentMode",
    done: [{ guard: "isParent", target: "reconnected" }, { target: "wifiNotSaved" }],
    failed: { target: "connectToNewWifi" },
  },
  /** With a `confirm` flag left over, the next run would transfer again and ignore what is typed. */
  wifiNotSaved: {
    set: {
      hasWifiSaveFailed: true,
      hasSentWifi: false,
      confirmUpgrade: false,
      confirmReplace: false,
      resumeAt: "wifi",
    },
    always: ownSettings,
  },
  connectToNewWifi: checkConnection,
  connectToNewWifiError: checkConnection,
  connectToNewWifiCheckConnection: {
    request: "readParentMode",
    done: [{ guard: "isParent", target: "reconnected" }, { target: "wifiNotSaved" }],
    failed: { target: "connectToNewWifiError" },
  },
  reconnected: {
    always: [
      { when: { afterReconnect: "setLocation" }, target: "setLocation" },
      { when: { afterReconnect: "welcome" }, target: "welcome" },
      { when: { afterReconnect: "resumeStep" }, target: "resumeStep" },
      { target: "setupWifiComplete" },
    ],
  },
  setupWifiComplete: {
    set: { resumeAt: "name", isWakingUp: false },
    entry: ["useNewParent"],
    after: { 3000: { target: "afterSetupWifi" } },
  },
  afterSetupWifi: { after: { 1000: { target: "setLocation", set: { isChild: false } } } },

  setLocation: {
    entry: ["runLocation"],
    on: {
      FINISHED: [
        { ...nameOnceBack, guard: "didFailToReconnect", when: { isChild: false } },
        // Without an error a child is only not listed yet, and stays without a name.
        { ...nameOnceBack, guard: "wasAnswerLost" },
        { target: "afterSetLocation" },
      ],
      ERROR: { target: "setLocationError" },
    },
  },
  setLocationError: {
    request: "tellNameNotSaved",
    done: [
      { when: { hasRetried: true }, target: "afterSetLocation", actions: ["forgetName"] },
      { target: "setLocation", set: { hasRetried: true } },
    ],
  },
  afterSetLocation: {
    set: { hasRetried: false, resumeAt: "children" },
    always: [
      // After a restart of the app the phone connects only to nodes that it has heard again.
      { guard: "hasPendingChildren", when: { isEnabled: true, hasScanned: false }, target: "findChildren" },
      { guard: "hasPendingChildren", target: "setupChildren" },
      { when: { isChild: false }, target: "addChild" },
      { target: "success" },
    ],
  },
} satisfies Steps;
