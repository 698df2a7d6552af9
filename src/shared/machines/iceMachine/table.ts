/*
 * Steers the check of router, line and cloud as plain data: a state names its entry actions, the
 * request it waits for, and the rows that a result or an event may take. An undisturbed check runs
 * from `getConnectionInfo` over the router's own answers to the two cloud tests and ends in
 * `decideIfOffline`, which waits for one of four events. What one step finds reaches the next
 * through the context. `finished` falls back to `idle` after 100 ms, and there the next check is
 * planned. Rows run from the special case to the general one, so a row without a guard comes last.
 */
import type { MachineTable } from "../../../runtime/machine";
import type { createActions } from "./actions";
import type { IceMachineContext, IceMachineEvent } from "./context";
import type { guards } from "./guards";
import { type ModemState, modemSteps } from "./modemSteps";
import type { createRequests } from "./requests";

/**
 * The states of a check differ in how they are left. Most move on by the result of their request,
 * but `getWanStatus` has no target for a good answer: it stores the status and stays until `ROUTE`
 * arrives. `routeByWanStatus`, `start` and `internetFound` ask nothing and pass straight on. Of
 * the states for something gone, `localNotBehindRouter`, `deviceOffline`, `cloudUnavailable` and
 * `offline` look again after 15 seconds, while `errorNoData` has no timer and waits for an event.
 * A new state that shows a lasting fault needs `after: lookAgain` too, or it stays when the fault
 * is over.
 */
type State =
  | ModemState
  | "idle"
  | "waitForTurn"
  | "start"
  | "getConnectionInfo"
  | "getDeviceInfo"
  | "checkOtherNetwork"
  | "getWanStatus"
  | "routeByWanStatus"
  | "getInternetConnectionStatus"
  | "internetFound"
  | "checkCloudAvailable"
  | "checkCloudAPI"
  | "decideIfOffline"
  | "finished"
  | "errorNoData"
  | "localNotBehindRouter"
  | "deviceOffline"
  | "cloudUnavailable"
  | "offline"
  | "offlineTroubleshooting"
  | "routerRestart"
  | "retryConnection"
  | "continueUsingApp"
  | "switchNetwork"
  | "upgradeRouter"
  | "logout";

/**
 * Ties the names in the rows to the code that carries them out. Actions and requests come from
 * factories, so their names are the keys of what those return, while `guards` is a plain object
 * and gives its keys directly. Rename `readWanStatus` in the requests, for instance, and the row
 * that still uses the old name no longer compiles. These imports are types and vanish at run time,
 * so loading the table runs none of the actions, guards or requests. The machine has to be given
 * the real ones separately.
 */
type Table = MachineTable<
  IceMachineContext,
  State,
  IceMachineEvent,
  keyof ReturnType<typeof createActions>,
  keyof typeof guards,
  keyof ReturnType<typeof createRequests>
>;

/** A check; in a setup or an interruption it begins with the line, for the phone may be anywhere. */
const check = [{ guard: "isUndisturbed", target: "getConnectionInfo" }, { target: "start" }] as const;

/** After a restart of the router the phone must first be back on its Wi-Fi. */
const checkInPeace = [
  { guard: "isUndisturbed", target: "getConnectionInfo" },
  { target: "waitForTurn" },
] as const;

/** The screen stays while the machine looks again, and goes when what was gone is back. */
const lookAgain = { 15000: checkInPeace };

/** So it does as soon as the phone is on another network. */
const lookNow = [{ guard: "isTooSoon", target: "waitForTurn" }, ...checkInPeace] as const;

/**
 * Shared by `decideIfOffline` and by both outcomes of `checkOtherNetwork`. The retry row must come
 * first, or the first bad check after a user's try would already bring the screen back. Take a
 * user who has restarted the router: `retryConnection` sets `shouldRetryOffline` and a count of 0,
 * the check fails, and the machine goes to `waitForTurn`, which spaces the checks out, while
 * `updateRetries` runs. Once that guard no longer passes, the second row leads to the list of
 * things to try. Someone who pressed `TRYAGAIN` on the `offline` screen came without that mark and
 * lands on `offline` again.
 */
const stillOffline = [
  { guard: "shouldRetryOffline", target: "waitForTurn", actions: ["updateRetries"] },
  { guard: "isOfflineFromTroubleshooting", target: "offlineTroubleshooting" },
  { target: "offline" },
] as const;

/** A check that finds no internet leads back to the list of things to try. */
const backToList = { set: { isOfflineFromTroubleshooting: true } } as const;
/**
 * Used wherever the user has finished a piece of advice: the list's own `TRYAGAIN`, the router's
 * restart, the wiring and the modem's last step. The mark has to be set on this move, because
 * `retryConnection` is also reached from `offline` and `deviceOffline`, which must not lead to the
 * list. It outlives the repeated checks, since neither `retryConnection` nor `waitForTurn` touches
 * it. Entering `offline` or `idle` clears it. `retryConnection` itself starts the count of retries
 * at 0 and begins the check 10 ms later, or waits for its turn if something disturbs it.
 */
const triedSomething = { target: "retryConnection", ...backToList } as const;

/**
 * Decides for the whole app whether the router and the internet can be reached. It opens no screen: a view manager
 * shows the states that have one, and the screens answer with events.
 */
export const table: Table = {
  id: "internetConnectionMachine",
  initial: "idle",
  on: {
    FORCEOFFLINE: { guard: "isNotInterrupted", target: "getConnectionInfo" },
    PAUSE: { target: "idle" },
    RESUME: { target: "getWanStatus" },
    // The user does not wait for a check that runs beneath the screen.
    TROUBLESHOOT: { guard: "isScreenUp", target: "offlineTroubleshooting" },
    CONTINUEUSINGAPP: { guard: "isScreenUp", target: "continueUsingApp" },
    UPGRADE: { guard: "isScreenUp", target: "upgradeRouter" },
    SWITCHNETWORK: { guard: "isScreenUp", target: "switchNetwork" },
    LOGOUT: { guard: "isScreenUp", target: "logout" },
  },
  states: {
    idle: {
      set: {
        checkConnectionTries: 0,
        fromNoData: false,
        shouldRetryOffline: false,
        offlineRetryCount: 0,
        isScreenUp: false,
        isOffline: false,
        isOfflineFromTroubleshooting: false,
      },
      entry: ["leaveOtherNetwork", "planRecheck", "startIfQueued"],
      exit: ["dropRecheck"],
      on: {
        START: [{ guard: "isTooSoon", target: "waitForTurn" }, ...check],
        FORCETROUBLESHOOTING: { target: "offline" },
      },
    },
    waitForTurn: {
      request: "waitForTurn",
      done: check,
      on: { TRYAGAIN: { guard: "isUndisturbed", target: "getConnectionInfo" } },
    },

    // The check
    getConnectionInfo: {
      request: "askConnection",
      done: [
        { guard: "hasNoConnection", target: "errorNoData", actions: ["countTry"] },
        { guard: "isOtherNetwork", target: "checkOtherNetwork", set: { checkConnectionTries: 0 } },
        { guard: "isLoggedIn", target: "getDeviceInfo", set: { checkConnectionTries: 0 } },
        { target: "finished", set: { checkConnectionTries: 0 } },
      ],
      // A phone that does not name its connection may still have one.
      failed: [{ guard: "isLoggedIn", target: "getDeviceInfo" }, { target: "finished" }],
      // A connection does not bring back the router that a screen says is gone.
      on: { FORCEONLINE: [{ guard: "isScreenUp" }, { target: "finished" }] },
    },
    checkOtherNetwork: {
      entry: ["noteStart"],
      exit: ["forgetNoData"],
      request: "checkOtherNetwork",
      done: [{ guard: "isOnline", target: "finished" }, ...stillOffline],
      failed: stillOffline,
    },
    getDeviceInfo: {
      set: { hasDeviceInfoError: false },
      entry: ["noteStart"],
      exit: ["forgetNoData"],
      request: "readDeviceInfo",
      done: [{ guard: "isOtherRouter", target: "localNotBehindRouter" }, { target: "getWanStatus" }],
      failed: [
        { guard: "isDisturbed", target: "finished" },
        { guard: "isSignInRefused", target: "finished" },
        { guard: "isTokenRefused", target: "checkCloudAvailable" },
        {
          guard: "isLocalLogin",
          target: "localNotBehindRouter",
          set: { hasDeviceInfoError: true },
          actions: ["logDeviceInfoError"],
        },
        {
          guard: "isRelayDown",
          target: "decideIfOffline",
          set: { hasDeviceInfoError: true, isCloudAvailable: false, isCloudInReach: true },
          actions: ["logDeviceInfoError"],
        },
        { target: "checkCloudAvailable", set: { hasDeviceInfoError: true }, actions: ["logDeviceInfoError"] },
      ],
    },
    start: { entry: ["noteStart"], always: { target: "getWanStatus" } },
    getWanStatus: {
      request: "readWanStatus",
      done: { actions: ["setWanStatus"] },
      failed: [
        { guard: "isSignInRefused", target: "finished" },
        { guard: "isTokenRefused", target: "checkCloudAvailable" },
        { guard: "isUnanswered", target: "checkCloudAvailable" },
        { guard: "isAtHome", target: "decideIfOffline", actions: ["setWanStatusOffline"] },
        { target: "checkCloudAvailable", actions: ["setWanStatusOffline"] },
      ],
      on: { ROUTE: { target: "routeByWanStatus" } },
    },
    routeByWanStatus: {
      always: [
        { guard: "hasIPv6Alone", target: "checkCloudAvailable", actions: ["forgetLine"] },
        { guard: "isWanConnected", target: "getInternetConnectionStatus" },
        { target: "decideIfOffline" },
      ],
    },
    getInternetConnectionStatus: {
      request: "readInternetStatus",
      done: { target: "internetFound", actions: ["setInternetConnectionStatus"] },
      failed: [
        { guard: "isUnanswered", target: "checkCloudAvailable", actions: ["forgetLine"] },
        { guard: "isAtHome", target: "decideIfOffline", actions: ["setInternetConnectionStatus"] },
        { target: "checkCloudAvailable", actions: ["setInternetConnectionStatus"] },
      ],
    },
    internetFound: { always: { target: "checkCloudAvailable" } },
    checkCloudAvailable: {
      request: "testCloudOnline",
      done: { target: "checkCloudAPI", set: { isCloudAvailable: true, isCloudInReach: true } },
      failed: [
        {
          guard: "hasCloudAnswered",
          target: "checkCloudAPI",
          set: { isCloudAvailable: false, isCloudInReach: true },
        },
        {
          target: "decideIfOffline",
          set: { isCloudAvailable: false, isCloudAPIAvailable: false, isCloudInReach: false },
        },
      ],
    },
    checkCloudAPI: {
      request: "testCloudApi",
      done: { target: "decideIfOffline", set: { isCloudAPIAvailable: true } },
      failed: { target: "decideIfOffline", set: { isCloudAPIAvailable: false } },
    },
    decideIfOffline: {
      entry: ["decideIfOffline"],
      on: {
        ONLINE: { target: "finished" },
        DEVICEOFFLINE: { target: "deviceOffline" },
        CLOUDDOWN: [{ guard: "isRouterOpen", target: "finished" }, { target: "cloudUnavailable" }],
        OFFLINE: stillOffline,
      },
    },
    finished: {
      emit: "finished",
      exit: ["startPolling"],
      after: { 100: { target: "idle" } },
      // The sender waits for the next `finished`, which must come.
      on: { START: { set: { isStartQueued: true } } },
    },

    // Something is gone
    errorNoData: {
      set: { fromNoData: true, isOffline: true, isScreenUp: false },
      entry: ["stopPolling"],
      on: {
        NEXT: { target: "getConnectionInfo" },
        FORCEONLINE: { target: "getConnectionInfo" },
        // It says so already; only the user's own tries count.
        FORCEOFFLINE: {},
      },
    },
    localNotBehindRouter: {
      set: { isScreenUp: true, isAwayFromRouter: true },
      entry: ["stopPolling"],
      after: lookAgain,
      on: { START: lookNow, TRYAGAIN: { target: "getDeviceInfo" } },
    },
    deviceOffline: { after: lookAgain, on: { START: lookNow, NEXT: { target: "retryConnection" } } },
    cloudUnavailable: { after: lookAgain, on: { START: lookNow } },
    offline: {
      set: {
        isOffline: true,
        isScreenUp: true,
        isAwayFromRouter: false,
        isOfflineFromTroubleshooting: false,
      },
      entry: ["setProductConfig"],
      after: lookAgain,
      on: { START: lookNow, TRYAGAIN: { target: "retryConnection" } },
    },
    offlineTroubleshooting: {
      set: { isOffline: true, isScreenUp: false },
      // What the list advises takes a modem or a router minutes.
      request: "lookForInternet",
      done: [
        { guard: "isOnline", target: "getConnectionInfo", ...backToList },
        { target: "offlineTroubleshooting" },
      ],
      failed: { target: "offlineTroubleshooting" },
      on: {
        BACK: { target: "offline" },
        WIRING: { target: "wiring" },
        RESTARTMODEM: { target: "modemRestart" },
        RESTART: { target: "routerRestart" },
        TRYAGAIN: triedSomething,
      },
    },
    routerRestart: {
      on: { BACK: { target: "offlineTroubleshooting" }, DONE: triedSomething },
    },
    wiring: { on: { BACK: { target: "offlineTroubleshooting" }, NEXT: triedSomething } },
    modemRestart: { on: { BACK: { target: "offlineTroubleshooting" }, NEXT: { target: "modemUnplug" } } },
    ...modemSteps,
    modemPlugin: { on: { BACK: { target: "modemLightsOff" }, NEXT: triedSomething } },

    // What the user chose
    retryConnection: {
      set: { shouldRetryOffline: true, offlineRetryCount: 0, isScreenUp: false },
      after: { 10: checkInPeace },
    },
    continueUsingApp: { entry: ["setHasSeenOffline"], on: { DONE: { target: "finished" } } },
    switchNetwork: {
      set: { restartPath: "vantrel_login/networkSelect" },
      after: { 200: { target: "idle" } },
    },
    upgradeRouter: { entry: ["upgradeRouter"], on: { BACK: { target: "offline" } } },
    logout: {
      on: { BACK: [{ guard: "isAwayFromRouter", target: "localNotBehindRouter" }, { target: "offline" }] },
    },
  },
};
