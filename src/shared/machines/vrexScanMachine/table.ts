import type { TableOf } from "../../../runtime/machine";
import { error, finished } from "../endings";
import type { SetupContext } from "../setup/context";
import type { parts } from "./parts";

export type State =
  | "idle"
  | "probeServices"
  | "routeByCondition"
  | "wakeUp"
  | "startScan"
  | "waitForScanResult"
  | "getScanResult"
  | "notFound"
  | "connect"
  | "requestVersionInfo"
  | "requestVersionInfoRetry"
  | "waitForVersionInfo"
  | "getVersionInfo"
  | "giveUp"
  | "confirmDevice"
  | "contactSupport"
  | "disconnect"
  | "finished"
  | "error";

export type Event =
  | "START"
  | "CONNECT"
  | "NOTFOUND"
  | "RETRY"
  | "FINISH"
  | "CONFIRM"
  | "DENY"
  | "HELP"
  | "FINISHED"
  | "ERROR"
  | "BACK";

export const table: TableOf<SetupContext, State, Event, typeof parts> = {
  id: "vrexScanMachine",
  initial: "idle",
  states: {
    idle: { on: { START: { target: "probeServices", set: { isDeclined: false, versionReads: 0 } } } },
    probeServices: {
      request: "readParentServices",
      done: { target: "routeByCondition" },
      failed: { target: "routeByCondition" },
    },
    routeByCondition: {
      always: [
        { target: "connect", guard: "hasChosenChild" },
        { target: "wakeUp", when: { isWakingUp: true, simpleSetup: false } },
        { target: "startScan" },
      ],
    },
    wakeUp: { after: { 180000: { target: "startScan", set: { isWakingUp: false } } } },

    startScan: {
      entry: ["logStart"],
      request: "requestScan",
      done: { target: "waitForScanResult", actions: ["keepScanId"] },
      failed: { target: "error" },
      after: { 20000: { target: "notFound" } },
    },
    waitForScanResult: { after: { 15000: { target: "getScanResult" } } },
    getScanResult: {
      request: "getScanResult",
      done: { actions: ["takeScanResult"] },
      failed: { target: "error" },
      after: { 20000: { target: "notFound" } },
      on: {
        FINISHED: { target: "finished" },
        CONNECT: { target: "connect" },
        NOTFOUND: { target: "notFound" },
      },
    },
    notFound: { set: { device: {} }, entry: ["logNotFound"], always: { target: "finished" } },

    connect: {
      request: "connect",
      done: [{ target: "requestVersionInfo", guard: "hasDevice" }, { target: "finished" }],
      failed: { target: "error" },
    },
    requestVersionInfo: {
      request: "requestVersionInfo",
      done: { target: "waitForVersionInfo" },
      failed: [
        // A parent that cannot ask for the model can still join the node.
        { target: "confirmDevice", when: { simpleSetup: false }, guard: "isUnknownAction" },
        { actions: ["judgeFailure"] },
      ],
      on: { RETRY: { target: "requestVersionInfoRetry" }, FINISH: { target: "finished" } },
    },
    requestVersionInfoRetry: { after: { 2000: { target: "requestVersionInfo" } } },
    waitForVersionInfo: { after: { 2000: { target: "getVersionInfo" } } },
    getVersionInfo: {
      request: "getVersionInfo",
      done: [
        {
          target: "confirmDevice",
          when: { simpleSetup: false },
          guard: "hasVersion",
          actions: ["takeVersionInfo"],
        },
        { target: "confirmDevice", when: { simpleSetup: false } },
        { target: "finished", guard: "hasVersion", actions: ["takeVersionInfo"] },
        { target: "giveUp", guard: "hasReadEnough" },
        { target: "waitForVersionInfo" },
      ],
      failed: { actions: ["judgeFailure"] },
      on: { RETRY: { target: "waitForVersionInfo" }, FINISH: { target: "finished" } },
    },
    giveUp: { request: "giveUp", done: { target: "finished" }, failed: { target: "finished" } },

    confirmDevice: {
      set: { isWakingUp: false },
      on: {
        CONFIRM: { target: "finished", actions: ["logConfirm"] },
        DENY: { target: "disconnect", actions: ["logReject"] },
        BACK: { target: "disconnect" },
        HELP: { target: "contactSupport" },
      },
    },
    contactSupport: {
      entry: ["contactSupport"],
      on: { FINISHED: { target: "confirmDevice" }, BACK: { target: "confirmDevice" } },
    },
    disconnect: {
      set: { isDeclined: true },
      request: "disconnect",
      done: { target: "finished" },
      failed: { target: "finished" },
    },

    finished: { ...finished, entry: ["forgetRefusals"] },
    error,
  },
};
