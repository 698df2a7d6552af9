/*
 * Prepares the phone and the user before the search for a node. `look` clears `resumeAt`,
 * `returnTo` and both setup flags, so that nothing of an earlier attempt steers this one;
 * permissions, the current Wi-Fi, the licence and Bluetooth follow. `isBluetoothEnabled` first
 * assumes that there is no Bluetooth and sets its flags only when the radio proves usable, and the
 * help screens loop back to it. `returnTo` serves the help screens and also marks a detour from a
 * scan: with "scan", `afterBluetooth` goes straight to `search` instead of repeating the plugging
 * in. When nodes are added to a network, the steps for the modem are skipped.
 */
import type { Steps } from "../table";

/**
 * The constant bears the name of the event because several `on` tables take it in by shorthand,
 * where the name becomes the key; renaming it would change the event they listen to. `backToStart`
 * decides where this leads: to the start screen if setup began with one, otherwise out of setup by
 * way of `leave`. `connectToModem` adds the guard `isPluggedIn` to it, since `afterBluetooth`
 * skips `plugIn` in that case and BACK should not lead to a screen that was passed over. Failed
 * permissions use it too, under ERROR.
 */
const BACK = { target: "backToStart" } as const;

/** Back to the screen before the search. The next one looks at Bluetooth again. */
const backFromBluetooth = [
  { when: { returnTo: "scan", isAddingNodes: true }, target: "doneBooting", set: { isEnabled: true } },
  {
    when: { returnTo: "scan" },
    target: "doneBooting",
    set: { isEnabled: true, isBluetoothSetup: true },
  },
  BACK,
] as const;

/** On an iPhone these screens have no button. `DONE` also comes by itself once Bluetooth can be used. */
const bluetoothHelp = {
  DONE: { target: "isBluetoothEnabled" },
  WITHOUTBLUETOOTH: {
    when: { isAddingNodes: false },
    target: "afterBluetooth",
    set: { didDeclineBluetooth: true },
  },
  BACK: backFromBluetooth,
} as const;

/** The phone's surroundings, its permissions and Bluetooth, and plugging in */
export const preparing = {
  look: {
    set: { resumeAt: undefined, returnTo: undefined, isBluetoothSetup: false, isWifiSetup: false },
    request: "look",
    done: [{ guard: "isStrangerToMesh", target: "loginToExpandYourNetwork" }, { target: "permissions" }],
    failed: { target: "permissions" },
  },
  loginToExpandYourNetwork: {
    on: {
      // The screen has opened the sign-in itself.
      HOME: { target: "leaveForSignIn" },
      DISCONNECTCONFIGURED: { target: "disconnectConfigured" },
      BACK,
    },
  },
  disconnectConfigured: {
    set: { returnTo: "disconnectConfigured" },
    on: {
      DISCOVER: { target: "disconnectDiscover" },
      HELP: { target: "disconnectHelp" },
      BACK: { target: "loginToExpandYourNetwork" },
    },
  },
  disconnectHelp: {
    set: { returnTo: "disconnectHelp" },
    on: { DISCOVER: { target: "disconnectDiscover" }, BACK: { target: "disconnectConfigured" } },
  },
  disconnectDiscover: {
    request: "look",
    exit: ["finishDiscover"],
    done: [
      { guard: "isStrangerToMesh", when: { returnTo: "disconnectHelp" }, target: "disconnectHelp" },
      { guard: "isStrangerToMesh", target: "disconnectConfigured" },
      { target: "permissions" },
    ],
    failed: { target: "permissions" },
  },

  permissions: { entry: ["runPermissions"], on: { FINISHED: { target: "readCurrentWifi" }, ERROR: BACK } },
  readCurrentWifi: {
    request: "readCurrentWifi",
    done: [{ guard: "hasAgreedToEula", target: "isBluetoothEnabled" }, { target: "setEula" }],
    failed: [{ guard: "hasAgreedToEula", target: "isBluetoothEnabled" }, { target: "setEula" }],
  },
  setEula: { on: { ACCEPT: { target: "isBluetoothEnabled", actions: ["agreeToEula"] }, BACK } },

  isBluetoothEnabled: {
    set: { isEnabled: false, isBluetoothSetup: false },
    request: "readBluetooth",
    done: [
      {
        guard: "isBluetoothUsable",
        when: { isWifiSetup: false, isAddingNodes: false },
        target: "afterBluetooth",
        set: { isEnabled: true, isBluetoothSetup: true },
      },
      { guard: "isBluetoothUsable", target: "afterBluetooth", set: { isEnabled: true } },
      { guard: "canDoWithoutBluetooth", target: "afterBluetooth" },
      { guard: "isBluetoothUnasked", target: "requestPermissionMessage" },
      { guard: "isBluetoothRefused", target: "howToEnableBluetooth" },
      { target: "turnOnBluetooth" },
    ],
    failed: [
      { guard: "canDoWithoutBluetooth", target: "afterBluetooth" },
      { target: "howToEnableBluetooth" },
    ],
  },
  requestPermissionMessage: {
    request: "requestBluetooth",
    done: [{ guard: "isTrue", target: "isBluetoothEnabled" }, { target: "howToEnableBluetooth" }],
    failed: { target: "howToEnableBluetooth" },
    on: { WITHOUTBLUETOOTH: bluetoothHelp.WITHOUTBLUETOOTH, BACK: backFromBluetooth },
  },
  howToEnableBluetooth: { on: bluetoothHelp },
  turnOnBluetooth: { on: { ...bluetoothHelp, ACCEPT: { target: "enableBluetooth" } } },
  enableBluetooth: {
    request: "enableBluetooth",
    done: [{ guard: "isTrue", target: "isBluetoothEnabled" }, { target: "askForBluetooth" }],
    failed: { target: "askForBluetooth" },
    after: { 60000: { target: "askForBluetooth" } },
  },
  askForBluetooth: { on: bluetoothHelp },
  afterBluetooth: {
    always: [
      { when: { returnTo: "scan" }, target: "search" },
      { when: { isAddingNodes: true }, target: "moreNodes" },
      { guard: "isPluggedIn", target: "connectToModem" },
      { target: "plugIn" },
    ],
  },

  plugIn: {
    on: {
      NEXT: { target: "connectToModem" },
      HELP: { target: "whatIsANode", set: { returnTo: "plugIn" } },
      BACK,
    },
  },
  connectToModem: {
    on: {
      NEXT: { target: "moreNodes" },
      HELP: { target: "whatIsANode", set: { returnTo: "connectToModem" } },
      BACK: [{ ...BACK, guard: "isPluggedIn" }, { target: "plugIn" }],
    },
  },
  moreNodes: {
    on: {
      NEXT: { target: "doneBooting" },
      HELP: { target: "whatIsANode", set: { returnTo: "moreNodes" } },
      BACK: [
        { when: { isAddingMore: true }, target: "success" },
        { when: { isAddingNodes: true }, target: "leave" },
        { target: "connectToModem" },
      ],
    },
  },
  doneBooting: {
    on: {
      NEXT: { target: "search" },
      HELP: { target: "whatIsANode", set: { returnTo: "doneBooting" } },
      BACK: { target: "moreNodes" },
    },
  },
  whatIsANode: {
    on: {
      BACK: [
        { when: { returnTo: "connectToModem" }, target: "connectToModem" },
        { when: { returnTo: "moreNodes" }, target: "moreNodes" },
        { when: { returnTo: "doneBooting" }, target: "doneBooting" },
        { target: "plugIn" },
      ],
    },
  },
} satisfies Steps;
