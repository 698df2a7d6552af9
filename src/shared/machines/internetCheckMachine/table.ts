/*
 * Leads a new node's setup from the first look at its line to a working cloud, or to the screen
 * that helps with what is missing. `START` resets the run, then the line, the internet status and
 * the two cloud tests follow, and the `routeBy` states choose the next step from what those left
 * in the context. Screens for cables, modem and settings send the user back to `getWanStatus` to
 * check again. Marks such as `hasSeenUnplugged` and `restartModemRetries` make a second failure
 * lead on to other help instead of the same advice.
 */
import type { TableOf } from "../../../runtime/machine";
import { error, finished } from "../endings";
import { type GoBack, type ModemState, modemSteps } from "../iceMachine/modemSteps";
import type { InternetCheckContext, InternetCheckEvent } from "./context";
import type { parts } from "./parts";

/**
 * Four of the names in `ModemState` get their rows from the spread of `modemSteps`. `wiring`,
 * `modemRestart` and `modemPlugin` are written in this table because their ways in and out differ.
 * `modemLightsOn` is written again to add `HELP`, and must stand after the spread, for the later
 * key wins.
 */
export type State =
  | ModemState
  | "idle"
  | "resetContext"
  | "getWanStatus"
  | "routeByWanStatus"
  | "getInternetConnectionStatus"
  | "routeByConnectionStatus"
  | "checkCloudAvailable"
  | "checkCloudAPI"
  | "routeByCloud"
  | "checkCloudFail"
  | "cloudUnavailable"
  | "setup5Supported"
  | "selectableWANSupported"
  | "checkEthernetPorts"
  | "unplugged"
  | "extraCable"
  | "errorNotInternetPort"
  | "errorSwapPorts"
  | "modemUnableToConnect"
  | "modemCantCommunicate"
  | "callSupport"
  | "contactSupport"
  | "ispSettings"
  | "ispSettingsPPPOE"
  | "waitForVLAN"
  | "ispSettingsStatic"
  | "ispSettingsWhatIsIP"
  | "withoutInternet"
  | "finished"
  | "error";

/** Repeats of the internet status while a modem starts or a PPPoE session comes up */
const longerRetry = { internetConnectionRetries: 60 } as const;

/**
 * Goes to `getWanStatus` and not to `resetContext`, so the counts and marks of this run survive. A
 * reset at this point would suggest the modem's restart again after each failure.
 */
const check = { target: "getWanStatus" } as const;
/**
 * Taken when the user leaves a settings form, for PPPoE with VLAN after a minute in `waitForVLAN`.
 * `ispSettings` and `resetContext` take the mark back, so it speaks of the settings entered last.
 */
const checkSettings = { ...check, set: { hasTriedSettings: true } } as const;
/**
 * Once the mark is set, `errorNotInternetPort` passes straight on to `modemUnableToConnect`. The
 * advice about the port is therefore given until the user has followed it and gone on with `NEXT`,
 * while `BACK` there checks without setting the mark.
 */
const checkPort = { ...check, set: { hasSeenNotInternetPortError: true } } as const;
/**
 * Named like its event, so that states can list it in `on` by shorthand. Renaming the constant
 * would rename the event those states listen for.
 */
const WITHOUTINTERNET = { target: "withoutInternet" } as const;

/**
 * The row with the condition must come first, since the second one takes whatever is left.
 * Entering `unplugged` sets the mark, so the first missing cable shows that screen and the next
 * one leads to `modemUnableToConnect`. Two states add a guard to both rows before they use them.
 */
const unplugged = [
  { when: { hasSeenUnplugged: true }, target: "modemUnableToConnect" },
  { target: "unplugged" },
] as const;
/**
 * Both settings forms spread these into their events, so a cable fault reported while a form is
 * open leads to the same screens as one found by the check.
 */
const cableFaults = { UNPLUGGED: unplugged, EXTRACABLE: { target: "extraCable" } } as const;

/**
 * With a count of 0 the user is asked to restart the modem. `modemRestart` raises the count to 1
 * on entry, so the next failure takes the second row. That row has no condition, so whatever
 * follows these two in a list would never be reached. The user can still ask for another restart
 * from `modemUnableToConnect`.
 */
const unableToConnect = [
  { when: { restartModemRetries: 0 }, target: "modemRestart" },
  { target: "modemUnableToConnect" },
] as const;

/** A node takes the settings of its line only on its setup Wi-Fi. */
const onWifi = { isWifiSetup: true } as const;
/**
 * Opens the form that fits the user's earlier choice, at the start of a run and also in
 * `modemRestart`. If a line with chosen PPPoE settings fails for the first time on Wi-Fi, the way
 * leads through `modemRestart` to `ispSettingsPPPOE`, and the user sees the form in place of the
 * restart.
 */
const chosenSettings = [
  { when: onWifi, guard: "isStaticChosen", target: "ispSettingsStatic" },
  { when: onWifi, guard: "isPPPoEChosen", target: "ispSettingsPPPOE" },
] as const;
/**
 * Over Bluetooth the machine ends here with the choice stored in `device.wanSetting`.
 * `resetContext` does not clear it, so a later run on Wi-Fi with the same device opens the form
 * through `chosenSettings`. Both rows need the action, or one of the two ways would lose the
 * choice.
 */
const choose = (action: "chooseStatic" | "choosePPPoE" | "chooseVLAN", form: State) =>
  [
    { when: { isBluetoothSetup: true }, target: "finished", actions: [action] },
    { target: form, actions: [action] },
  ] as const;

/**
 * Notes the way in on the move itself, because the target can be reached from several states and
 * cannot tell them apart afterwards.
 */
const open = (target: State, goBack: GoBack) => ({ target, set: { goBack } });
/**
 * The counterpart of `open`: after `open("callSupport", "UNPLUGGED")`, the row
 * `backTo("UNPLUGGED", "unplugged")` is the one that fits on `BACK`. The name and the state have
 * to be paired by hand.
 */
const backTo = (goBack: GoBack, target: State) => ({ when: { goBack }, target });
/**
 * Shared by `callSupport` and `ispSettings`, which each add ways of their own. `goBack` holds one
 * value at a time, so the order of these rows does not matter. `modemRestart` sets its value on
 * entry, which is why its events need no `open`.
 */
const backToModem = [
  backTo("MODEMRESTART", "modemRestart"),
  backTo("MODEMUNABLETOCONNECT", "modemUnableToConnect"),
  backTo("MODEMCANTCOMMUNICATE", "modemCantCommunicate"),
];

/** Checks whether the new parent has internet, and helps with its cables, the modem and the provider's settings. */
export const table: TableOf<InternetCheckContext, State, InternetCheckEvent, typeof parts> = {
  id: "internetConnectionMachine",
  initial: "idle",
  states: {
    idle: { on: { START: { target: "resetContext" } } },
    resetContext: {
      set: {
        internetConnectionRetries: 10,
        restartModemRetries: 0,
        isRestartingModem: false,
        isCloudAvailable: false,
        hasTriedSettings: false,
      },
      always: [
        ...chosenSettings,
        { when: onWifi, guard: "wanIsPPPOE", target: "ispSettingsPPPOE" },
        { when: { isWithoutInternet: true }, target: "ispSettings" },
        check,
      ],
    },

    // The check
    getWanStatus: {
      entry: ["reportStart"],
      request: "readWanStatus",
      done: { target: "routeByWanStatus" },
      failed: [
        { guard: "isStaticChosen", target: "checkEthernetPorts" },
        { guard: "hasWanAnswered", target: "routeByWanStatus" },
        { target: "error" },
      ],
    },
    routeByWanStatus: {
      set: { isRestartingModem: false },
      always: [
        { when: { isBluetoothSetup: true }, guard: "wanIsPPPOE", target: "finished" },
        { guard: "wanIsPPPOEAndNotConfigured", target: "ispSettingsPPPOE" },
        { when: onWifi, guard: "wanIsStaticAndNotConfigured", target: "ispSettingsStatic" },
        {
          when: { restartModemRetries: true },
          guard: "wanIsConnected",
          target: "getInternetConnectionStatus",
          set: longerRetry,
        },
        { guard: "wanIsConnected", target: "getInternetConnectionStatus" },
        { guard: "wanIsNotConnected", target: "setup5Supported" },
        ...unableToConnect,
      ],
    },
    getInternetConnectionStatus: {
      request: "readInternetStatus",
      done: { target: "checkCloudAvailable" },
      failed: { target: "routeByConnectionStatus" },
    },
    routeByConnectionStatus: {
      always: [
        ...unplugged.map((row) => ({ ...row, guard: "hasNoPortConnected" as const })),
        { when: onWifi, guard: "wanIsPPPOE", target: "ispSettingsPPPOE" },
        { guard: "hasNoWanConnection", target: "errorNotInternetPort" },
        { when: onWifi, guard: "wanIsStatic", target: "ispSettingsStatic" },
        ...unableToConnect,
      ],
    },

    // The cloud, as the phone reaches it
    checkCloudAvailable: {
      request: "testCloudOnline",
      done: { target: "checkCloudAPI", set: { isCloudAvailable: true }, actions: ["reportCloudAvailable"] },
      failed: {
        target: "checkCloudAPI",
        set: { isCloudAvailable: false },
        actions: ["reportCloudUnavailable"],
      },
    },
    checkCloudAPI: {
      request: "testCloudApi",
      done: { target: "routeByCloud", set: { isCloudAPIAvailable: true }, actions: ["reportApiAvailable"] },
      failed: [
        // A phone without internet reaches the cloud over the new node, so the account stays possible.
        {
          when: { isCloudAvailable: false, isWifiSetup: false },
          guard: "mayPhoneBeOffline",
          target: "checkCloudFail",
          set: { isCloudAPIAvailable: false },
          actions: ["reportApiUnavailable", "reportPhoneOffline"],
        },
        {
          target: "cloudUnavailable",
          set: { isCloudAPIAvailable: false },
          actions: ["reportApiUnavailable"],
        },
      ],
    },
    routeByCloud: {
      always: [
        { when: { isCloudAvailable: true }, target: "finished", actions: ["reportDone"] },
        { when: onWifi, target: "cloudUnavailable", actions: ["reportNoCloudOnWifi"] },
        { target: "checkCloudFail", actions: ["reportPhoneOffline"] },
      ],
    },
    checkCloudFail: { on: { BACK: check, NEXT: { target: "finished", set: { finishLocally: true } } } },
    cloudUnavailable: { on: { BACK: check, NEXT: WITHOUTINTERNET } },

    // Cables and ports
    setup5Supported: {
      request: "askSetup5",
      done: { target: "selectableWANSupported" },
      failed: { target: "error" },
    },
    selectableWANSupported: {
      request: "askSelectableWAN",
      done: { target: "errorNotInternetPort" },
      failed: { target: "error" },
    },
    checkEthernetPorts: {
      request: "readPorts",
      done: [
        ...unplugged.map((row) => ({ ...row, guard: "hasNoCable" as const })),
        { guard: "hasExtraCable", target: "extraCable" },
        { ...check, guard: "needsWANPort", actions: ["setWANPort"] },
        { guard: "wanIsNotConnected", target: "errorNotInternetPort" },
        ...unableToConnect,
      ],
      failed: unableToConnect,
    },
    unplugged: {
      set: { hasSeenUnplugged: true },
      entry: ["reportUnplugged"],
      on: { NEXT: check, WITHOUTINTERNET, HELP: open("callSupport", "UNPLUGGED") },
    },
    extraCable: { entry: ["reportExtraCable"], on: { TRYAGAIN: check, NEXT: check } },
    errorNotInternetPort: {
      always: { when: { hasSeenNotInternetPortError: true }, target: "modemUnableToConnect" },
      on: { BACK: check, NEXT: checkPort, NOTLABELED: { target: "errorSwapPorts" } },
    },
    errorSwapPorts: { on: { BACK: { target: "errorNotInternetPort" }, NEXT: checkPort } },
    wiring: { on: { NEXT: check } },

    // The modem
    modemRestart: {
      set: { goBack: "MODEMRESTART" },
      entry: ["setHasRestartedModem"],
      always: chosenSettings,
      on: {
        NEXT: { target: "modemUnplug" },
        HELP: { target: "callSupport" },
        ISPSETTINGS: { target: "ispSettings" },
      },
    },
    ...modemSteps,
    modemLightsOn: { on: { ...modemSteps.modemLightsOn.on, HELP: open("callSupport", "MODEMLIGHTSON") } },
    modemPlugin: {
      set: { isRestartingModem: true },
      on: { BACK: { target: "modemLightsOff" }, NEXT: check },
    },
    modemUnableToConnect: {
      entry: ["reportUnableToConnect"],
      on: {
        TRYAGAIN: check,
        WIRING: { target: "wiring" },
        RESTART: { target: "modemRestart" },
        ISPSETTINGS: open("ispSettings", "MODEMUNABLETOCONNECT"),
        HELP: open("callSupport", "MODEMUNABLETOCONNECT"),
      },
    },
    modemCantCommunicate: {
      on: {
        TRYAGAIN: check,
        ISPSETTINGS: open("ispSettings", "MODEMCANTCOMMUNICATE"),
        HELP: open("callSupport", "MODEMCANTCOMMUNICATE"),
      },
    },
    callSupport: {
      on: {
        BACK: [...backToModem, backTo("MODEMLIGHTSON", "modemLightsOn"), backTo("UNPLUGGED", "unplugged")],
        ISPSETTINGS: open("ispSettings", "CALLSUPPORT"),
        TRYAGAIN: check,
        HELP: { target: "contactSupport" },
      },
    },
    contactSupport: { entry: ["contactSupport"], on: { FINISHED: { target: "callSupport" } } },

    // The provider's settings
    ispSettings: {
      set: { hasTriedSettings: false },
      entry: ["resetIspSettings"],
      on: {
        BACK: [...backToModem, backTo("CALLSUPPORT", "callSupport")],
        STATIC: choose("chooseStatic", "ispSettingsStatic"),
        PPPOE: choose("choosePPPoE", "ispSettingsPPPOE"),
        VLAN: choose("chooseVLAN", "ispSettingsPPPOE"),
        WITHOUTINTERNET,
      },
    },
    ispSettingsPPPOE: {
      set: longerRetry,
      entry: ["markPPPoE", "reportPPPoE"],
      on: {
        ...cableFaults,
        BACK: { target: "ispSettings" },
        VLAN: { set: { pppoeHasVLAN: true } },
        NOVLAN: { set: { pppoeHasVLAN: false } },
        NEXT: [{ when: { pppoeHasVLAN: true }, target: "waitForVLAN" }, checkSettings],
      },
    },
    waitForVLAN: { after: { 60000: checkSettings } },
    ispSettingsStatic: {
      entry: ["markStatic", "reportStatic"],
      on: {
        ...cableFaults,
        BACK: { target: "ispSettings" },
        NEXT: checkSettings,
        WHATISIPADDRESS: { target: "ispSettingsWhatIsIP" },
        WITHOUTINTERNET,
      },
    },
    ispSettingsWhatIsIP: { on: { BACK: { target: "ispSettingsStatic" } } },

    withoutInternet: {
      set: { isWithoutInternet: true },
      entry: ["reportWithoutInternet", "goOnWithoutInternet"],
      always: { target: "finished" },
    },
    finished: { ...finished, entry: ["reportFinished"] },
    error: { ...error, entry: ["reportError"] },
  },
};
