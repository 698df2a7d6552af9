/*
 * Finds the node that is to become the parent, then identifies it and checks its internet line.
 * `search` picks the way from the flags: children go to their own scan, and a parent is reached
 * over its setup Wi-Fi or over Bluetooth. Both ways normally meet at `getSerialNumber`, and
 * `getInternetConnectionStatus` then leads to the account or to the route without one. Once the
 * setup Wi-Fi answers, `wifiSetupUnblock` switches the flags from Bluetooth to Wi-Fi, so later
 * steps and errors follow that way. `returnTo` remembers where BACK and the support screen lead.
 */
import type { Steps } from "../table";
import { onceRestarted } from "./children";

/** A node that has just been plugged in, restarted or reset needs minutes to start. */
const onceStarted = { target: "doneBooting" } as const;
/**
 * Over Bluetooth the radio itself may be off, so `checkBluetooth` reads its state before the scan
 * error is shown. If it is off, the user is led through switching it on and, with `returnTo`
 * "scan", back to `search`. On the setup Wi-Fi `isBluetoothSetup` is false, and the second entry
 * applies.
 */
const lostNode = [
  { when: { isBluetoothSetup: true }, target: "checkBluetooth" },
  { target: "scanError" },
] as const;
/**
 * Must come before the unconditional entries of a `failed` list, which would otherwise treat a
 * refused password as a lost node or a Wi-Fi error. Trying again cannot help while the node
 * refuses the password, so the user is asked to reset it and then waits at `doneBooting`.
 */
const refused = { guard: "isPasswordRefused", target: "reset" } as const;

/**
 * With `returnTo` "childOnly", BACK on the setup Wi-Fi screens shows the choice between wiring and
 * Wi-Fi again. The mark lasts until `search` or `wifiSetupUnblock` clears it.
 */
const askForParent = { target: "wifiSetup", set: { returnTo: "childOnly" } } as const;
/**
 * Shared by `wifiSetup` and `wifiSetupError`, so a failed check can be repeated with NEXT. The
 * order of the BACK entries matters, because the last one does not look at `returnTo`. Going back
 * clears `isWithoutAccount`, and `isWithoutInternet` on the way to `doneBooting`; if they stayed
 * set, the next internet check would skip the account again. Once the node is linked, `resumeAt`
 * is "wifi" and the last two entries no longer match, so BACK cannot undo the link by returning to
 * the login or the search.
 */
const askForSetupWifi = {
  NEXT: { target: "wifiSetupCheckConnection" },
  BACK: [
    { when: { returnTo: "childOnly" }, target: "childOnly" },
    { when: { returnTo: "login", resumeAt: false }, target: "login", set: { isWithoutAccount: false } },
    {
      when: { resumeAt: false },
      target: "doneBooting",
      set: { isWithoutAccount: false, isWithoutInternet: false },
    },
  ],
} as const;

/** Finding the new parent, over Bluetooth or on its setup Wi-Fi, and its line */
export const findingNode = {
  search: {
    set: { returnTo: undefined },
    always: [
      { when: { isChild: true }, target: "findChildren" },
      { when: { isWifiSetup: true }, target: "wifiSetupCheckConnection" },
      { when: { isBluetoothSetup: true }, target: "scan" },
      { target: "wifiSetup" },
    ],
  },
  scan: {
    entry: ["runParentScan"],
    on: {
      FINISHED: [
        { guard: "hasNoDevice", target: "notFound" },
        { guard: "canOnlyBeChild", target: "childOnly" },
        { target: "getSerialNumber" },
      ],
      ERROR: { target: "checkBluetooth" },
      BACK: { target: "doneBooting" },
    },
  },
  /** The user may have switched it off since setup began. No restart of a router helps then. */
  checkBluetooth: {
    request: "readBluetooth",
    done: [
      { guard: "isBluetoothUsable", target: "scanError" },
      // The new parent has a radio of its own, and its setup no longer leads back.
      {
        when: { isChild: true, isAddingNodes: false },
        target: "findChildren",
        set: { isEnabled: false },
      },
      { target: "isBluetoothEnabled", set: { returnTo: "scan" } },
    ],
    failed: { target: "scanError" },
  },
  scanError: {
    on: {
      TRYAGAIN: [{ ...onceRestarted("findChildren"), when: { isChild: true } }, onceStarted],
      BACK: [
        { when: { isChild: true }, target: "success", set: { hasFailedOnboarding: true } },
        { target: "doneBooting" },
      ],
    },
  },
  notFound: {
    on: {
      SCAN: { target: "scan", set: { showNotFoundHelp: true } },
      RESETWITHBACK: { target: "resetWithBack" },
      CALL: { target: "contactSupport", set: { returnTo: "notFound" } },
      BACK: { target: "doneBooting", set: { showNotFoundHelp: true } },
    },
  },
  resetWithBack: {
    on: { TRYAGAIN: { ...onceStarted, set: { showNotFoundHelp: true } }, BACK: { target: "notFound" } },
  },
  reset: { on: { TRYAGAIN: onceStarted } },
  contactSupport: {
    entry: ["runContactSupport"],
    on: {
      FINISHED: [
        { when: { returnTo: "notFound" }, target: "notFound" },
        { when: { returnTo: "unsupportedChildren" }, target: "unsupportedChildren" },
        { when: { returnTo: "erroredChildren" }, target: "erroredChildren" },
        { when: { returnTo: "failedChildren" }, target: "failedChildren" },
        { target: "troubleshootAddingNodes" },
      ],
    },
  },
  childOnly: {
    set: { device: {}, parent: undefined },
    on: {
      WIRING: { target: "wiringFlow" },
      WIFISETUP: askForParent,
      BACK: { target: "doneBooting" },
    },
  },
  wiringFlow: {
    entry: ["runWiring"],
    on: {
      FINISHED: [{ ...onceStarted, when: { isBluetoothSetup: true } }, askForParent],
      ERROR: [{ guard: "isLegacySetup", target: "setupLegacy" }, { target: "alreadyConfigured" }],
      BACK: { target: "childOnly" },
    },
  },

  wifiSetup: { entry: ["closeBluetooth"], on: askForSetupWifi },
  wifiSetupCheckConnection: {
    request: "findNodeOnWifi",
    done: [
      { guard: "canOnlyBeChild", target: "childOnly" },
      { guard: "isTrue", target: "wifiSetupUnblock" },
      { target: "reset" },
    ],
    failed: { target: "wifiSetupError" },
  },
  wifiSetupError: { on: askForSetupWifi },
  wifiSetupUnblock: {
    set: { isWifiSetup: true, isBluetoothSetup: false, returnTo: undefined },
    request: "unblockSetupWifi",
    done: [
      { when: { resumeAt: "wifi" }, target: "askWifi" },
      { when: { isWithoutAccount: true }, target: "setRouterPassword" },
      { target: "getSerialNumber" },
    ],
    failed: [refused, { target: "wifiSetupError" }],
  },

  getSerialNumber: {
    request: "identifyParent",
    done: { target: "getInternetConnectionStatus" },
    failed: [refused, ...lostNode],
  },
  getInternetConnectionStatus: {
    set: { finishLocally: false },
    entry: ["runInternetCheck"],
    on: {
      FINISHED: [
        { when: { isWithoutInternet: true }, target: "withoutAccount" },
        { guard: "needsSetupWifi", target: "wifiSetup" },
        { when: { finishLocally: true }, target: "withoutAccount" },
        { target: "internetConnected" },
      ],
      ERROR: lostNode,
    },
  },
  /** The screen says "Connected!" meanwhile. */
  internetConnected: {
    emit: "finished",
    after: { 1000: [{ guard: "isSignedInToCloud", target: "provision" }, { target: "createAccount" }] },
  },
} satisfies Steps;
