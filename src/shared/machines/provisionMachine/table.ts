import type { TableOf } from "../../../runtime/machine";
import { error, finished } from "../endings";
import { type ProvisionContext, type ProvisionEvent, type parts, pollPause } from "./parts";

type State =
  | "idle"
  | "getProvisionId"
  | "sendProvisionId"
  | "monitorProvision"
  | "waitForProvision"
  | "checkProvision"
  | "getNetwork"
  | "waitForNetwork"
  | "setCredentials"
  | "reachRouter"
  | "waitForRouter"
  | "routerReached"
  | "cloudError"
  | "finished"
  | "error";

/** Links a new parent node to the account, and waits until it answers through the cloud. */
export const table: TableOf<ProvisionContext, State, ProvisionEvent, typeof parts> = {
  id: "provisionMachine",
  initial: "idle",
  states: {
    idle: { on: { START: { target: "getProvisionId" }, CHECK: { target: "checkProvision" } } },
    getProvisionId: {
      set: { polledFor: 0 },
      entry: ["logStart"],
      request: "getProvisionId",
      done: { target: "sendProvisionId" },
      failed: { target: "error" },
    },
    sendProvisionId: {
      request: "sendProvisionId",
      done: { target: "monitorProvision" },
      failed: [{ guard: "isAlreadyRunning", target: "monitorProvision" }, { target: "error" }],
    },
    monitorProvision: {
      request: "readProvision",
      done: { target: "waitForProvision" },
      failed: { target: "waitForProvision" },
    },
    waitForProvision: { entry: ["countPoll"], after: { [pollPause]: { target: "checkProvision" } } },
    checkProvision: {
      always: [
        { guard: "isComplete", target: "getNetwork" },
        { guard: "isTimedOut", target: "error" },
        { guard: "isInvalid", target: "error" },
        { guard: "isExpired", target: "sendProvisionId" },
        { target: "monitorProvision" },
      ],
    },
    getNetwork: {
      request: "getNetwork",
      done: [{ guard: "hasNoNetworks", target: "waitForNetwork" }, { target: "setCredentials" }],
      failed: { target: "error" },
    },
    /** The account may list it some seconds late. */
    waitForNetwork: {
      entry: ["countRetry"],
      after: { 2000: [{ guard: "canRetry", target: "getNetwork" }, { target: "error" }] },
    },
    setCredentials: {
      set: { retries: 0 },
      request: "setCredentials",
      done: { target: "reachRouter" },
      failed: { target: "cloudError" },
    },
    reachRouter: {
      request: "reachRouter",
      done: { target: "routerReached" },
      failed: [{ guard: "canRetry", target: "waitForRouter" }, { target: "cloudError" }],
    },
    waitForRouter: { entry: ["countRetry"], after: { 5000: { target: "reachRouter" } } },
    routerReached: { entry: ["announceSuccess"], after: { 5000: { target: "finished" } } },
    cloudError: {
      set: { error: { state: "CONNECTTONEWWIFI" } },
      entry: ["logCloudError"],
      always: { target: "error" },
    },
    finished: { ...finished, entry: ["logFinished"] },
    error: { ...error, entry: ["logError"] },
  },
};
