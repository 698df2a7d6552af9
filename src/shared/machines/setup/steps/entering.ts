import type { Steps } from "../table";
import { joined } from "./children";

/** Into setup and out of it, a setup that was interrupted, and an older router */
export const entering = {
  idle: {
    on: {
      START: [
        { when: { upgradeNetwork: true }, target: "enter" },
        { when: { newNetwork: true }, target: "enter" },
        { target: "enter", set: { hasStartScreen: true } },
      ],
      STARTNIMBRA: { target: "enter", set: { isNimbra: true } },
      STARTMESH: { target: "enter", set: { isMesh: true } },
      CHILD: { target: "enter", set: { isChild: true, isAddingNodes: true } },
      LEGACY: { target: "enter", set: { legacyRouterSetupOnly: true } },
      RESUME: { target: "resume", actions: ["takeScreens"] },
    },
  },
  enter: {
    entry: ["takeScreens"],
    request: "enter",
    done: [
      { when: { isAddingNodes: true }, target: "permissions" },
      { when: { legacyRouterSetupOnly: true }, target: "setupLegacy" },
      { when: { hasStartScreen: true }, target: "startSetup" },
      { target: "look" },
    ],
    failed: { target: "leave" },
  },
  startSetup: {
    set: { legacyRouterSetupOnly: false },
    on: {
      START: { target: "look" },
      LEGACY: [{ guard: "isBehindConfiguredDevice", target: "alreadyConfigured" }, { target: "setupLegacy" }],
      HELP: { target: "helpMePick" },
      BACK: { target: "leave" },
    },
  },
  helpMePick: { on: { BACK: { target: "startSetup" } } },
  backToStart: { always: [{ when: { hasStartScreen: true }, target: "startSetup" }, { target: "leave" }] },

  // A saved setup
  resume: {
    on: {
      YES: { target: "restore", set: { didResume: true } },
      NO: { target: "idle", actions: ["quitResume"] },
    },
  },
  restore: {
    request: "restore",
    done: [{ when: { resumeAt: "provision" }, target: "resumeProvision" }, { target: "findParentAgain" }],
    // A key store that did not answer may still hold the setup.
    failed: [{ guard: "isLost", target: "resume" }, { target: "quit" }],
  },
  resumeProvision: {
    request: "isProvisionComplete",
    done: [{ guard: "isTrue", target: "provision" }, { target: "look" }],
    failed: { target: "look" },
  },
  findParentAgain: {
    set: { afterReconnect: "resumeStep" },
    request: "readParentMode",
    done: [{ guard: "isParent", target: "resumeStep" }, { target: "askWifi" }],
    failed: [
      // A mesh that only gets more nodes has no new Wi-Fi to join.
      { when: { isAddingNodes: true }, target: "resume", actions: ["tellParentUnreached"] },
      { when: { resumeAt: "wifi", hasSentWifi: false }, target: "wifiSetup" },
      { target: "connectToNewWifi" },
    ],
  },
  resumeStep: {
    entry: ["useNewParent"],
    always: [
      { when: { resumeAt: "finish" }, target: "success" },
      { when: { resumeAt: "childName" }, target: "setLocation", set: { isChild: true } },
      { when: { resumeAt: "children", resumePoint: "MONITOR" }, target: "resumeJoin" },
      { when: { resumeAt: "children" }, guard: "hasNextChild", target: "findChildren" },
      { when: { resumeAt: "children" }, target: "success" },
      { target: "setLocation", set: { resumeAt: "name", isChild: false } },
    ],
  },
  resumeJoin: {
    entry: ["runResumedJoin"],
    on: {
      FINISHED: [joined, { target: "resumeStep", actions: ["noteFailed"] }],
      ERROR: { target: "resumeStep", actions: ["noteFailed"] },
    },
  },

  // An older router
  setupLegacy: {
    set: { legacyRouterSetupOnly: true },
    on: { DISCOVER: { target: "findLegacyRouter" }, BACK: { target: "backToStart" } },
  },
  findLegacyRouter: {
    request: "findLegacyRouter",
    done: [
      { guard: "isTrue", target: "startLegacy" },
      // One of the series of older routers is a mesh product.
      { guard: "isFalse", target: "look", set: { legacyRouterSetupOnly: false } },
      { target: "setupLegacyFail" },
    ],
    failed: { target: "setupLegacyFail" },
  },
  setupLegacyFail: {
    emit: "setupLegacyFail",
    on: {
      TRYAGAIN: { target: "setupLegacy" },
      DISCOVER: { target: "findLegacyRouter" },
      BACK: { target: "backToStart" },
    },
  },
  /** Once the router is set up, its screen signs in and leads on by itself. */
  startLegacy: {
    on: {
      EXITSETUP: { target: "idle", actions: ["dropOriginalCredentials", "exit"] },
      ERROR: { target: "leaveForSignIn" },
    },
  },
  alreadyConfigured: { on: { SETUPLEGACY: { target: "setupLegacy" }, BACK: { target: "backToStart" } } },

  // The ways out before the end
  leave: {
    request: "restoreCredentials",
    done: { target: "idle", actions: ["markBackStep", "exit"] },
    failed: { target: "idle", actions: ["markBackStep", "exit"] },
  },
  leaveForSignIn: {
    request: "restoreCredentials",
    done: { target: "idle", actions: ["exit", "openSignIn"] },
    failed: { target: "idle", actions: ["exit", "openSignIn"] },
  },
  /** The runner cannot stop a sub-machine, so the app restarts. */
  quit: {
    set: { resumeAt: undefined },
    entry: ["dropSavedSetup"],
    request: "restoreCredentials",
    done: { target: "idle", actions: ["exit", "restartApp"] },
    failed: { target: "idle", actions: ["exit", "restartApp"] },
  },
} satisfies Steps;
