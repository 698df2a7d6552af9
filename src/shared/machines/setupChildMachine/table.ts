/*
 * Walks one new node through joining the network: find it, read its ID, read the parent's services
 * and access point, agree on a PIN, start the server and then the client, and watch the status
 * until it ends. Two routes share these states. With `isEnabled` the `bt` requests run, otherwise
 * the `vrex` ones, which ask first and read the result five seconds later. `step` builds most of
 * the request states and `again` the short pauses that lead back into them. `resumePoint` in the
 * context records how far a run got, so `resumeSetup` can go straight to watching the status.
 */
import type { TableOf } from "../../../runtime/machine";
import { back, error, finished } from "../endings";
import type { SetupContext } from "../setup/context";
import type { parts } from "./parts";

/**
 * Where a retry leads differs by route. `retryBTPin` and `btStartClientRetry` go back through
 * `getPin` and `startClient`, so `isEnabled` is read again and the next try may take the parent's
 * route. `retryVrexPin` and `retryStartClient` repeat their own request. `retryVrexPinResult` and
 * `retryStartClientResult` only read the result again: the PIN or the client start is not asked
 * for a second time.
 */
export type State =
  | "idle"
  | "start"
  | "resumeSetup"
  | "placementTip"
  | "plugIn"
  | "doneBooting"
  | "chooseScan"
  | "scan"
  | "parentScan"
  | "connect"
  | "getdeviceID"
  | "retryGetDeviceID"
  | "probeServices"
  | "getSetupAP"
  | "retryGetSetupAP"
  | "getPin"
  | "btPin"
  | "retryBTPin"
  | "vrexPin"
  | "retryVrexPin"
  | "waitForPin"
  | "getVrexPinResult"
  | "retryVrexPinResult"
  | "startServer"
  | "startClient"
  | "btStartClient"
  | "btStartClientRetry"
  | "vrexStartClient"
  | "retryStartClient"
  | "waitForClient"
  | "getVrexStartClientResult"
  | "retryStartClientResult"
  | "monitorSetupStatus"
  | "disconnect"
  | "finished"
  | "error"
  | "back";

/**
 * FINISHED and FINISH are different events. FINISHED ends a scan, and the guards then decide
 * whether a device was found. FINISH answers a failed `step` by giving the node up, where RETRY
 * would try again; a failed step has no target of its own, so it stays put until one of the two
 * arrives. BACK from `placementTip` leaves the machine through `back`, while from `plugIn` or
 * `scan` it returns to `start`, which chooses the route anew after 200 ms.
 */
export type Event = "START" | "PLUGIN" | "NEXT" | "BACK" | "FINISHED" | "ERROR" | "RETRY" | "FINISH";

/** A request whose failure either leads to `retry` or gives the node up. Each request has its own tries. */
const step = (request: keyof typeof parts.requests, next: State, retry: State) =>
  ({
    request,
    done: { target: next, set: { retries: 0 } },
    failed: { actions: ["judgeFailure"] },
    on: { RETRY: { target: retry }, FINISH: { target: "finished" } },
  }) as const;

/**
 * Leaving and entering the target again is what sends its request a second time. The pause leaves
 * `retries` alone; only the `done` branch of `step` clears it, so the count lasts over the round
 * trip. For example, a failed `getSetupAP` goes on RETRY to `retryGetSetupAP` and 200 ms later
 * back to `getSetupAP`. `btStartClientRetry` is not built with this, because it has to count its
 * tries and may end in `error`.
 */
const again = (target: State) => ({ after: { 200: { target } } });

/**
 * How both scans go on once nothing was refused. The order matters: the entry without a guard must
 * stay last, and each scan puts its own check for a refusal in front, since a refused node that is
 * still in `device` could otherwise go on to `getdeviceID`. A scan without a device ends in
 * `finished`, not in `error`.
 */
const scanned = [
  { target: "getdeviceID", guard: "hasDevice", set: { retries: 0 } },
  { target: "finished", actions: ["logNotFound"] },
] as const;

/**
 * With `isEnabled` the phone talks to the new node itself, else the parent's radio does. A run ends in `finished`
 * whether or not the node has joined: one that has not leaves `device` empty, or stands in `erroredChildren`.
 */
export const table: TableOf<SetupContext, State, Event, typeof parts> = {
  id: "setupChildMachine",
  initial: "idle",
  states: {
    idle: {
      on: { START: { target: "start", set: { isDeclined: false, btReconnects: 0 } } },
    },
    start: {
      entry: ["setCommType"],
      after: {
        200: [
          { target: "resumeSetup", guard: "shouldResume" },
          { target: "connect", guard: "hasDevice", when: { simpleSetup: true, isEnabled: false } },
          { target: "getdeviceID", guard: "hasDevice", when: { simpleSetup: true } },
          { target: "parentScan", guard: "hasDevice", when: { commType: "parentToChild" } },
          { target: "placementTip", set: { retries: 0, btStartClientRetries: 0, isChild: true } },
        ],
      },
    },
    resumeSetup: {
      always: [
        { target: "monitorSetupStatus", when: { resumePoint: "MONITOR" } },
        { target: "getdeviceID", guard: "hasDevice", when: { simpleSetup: true } },
        { target: "parentScan" },
      ],
    },

    // Finding the node
    placementTip: { on: { PLUGIN: { target: "plugIn" }, BACK: { target: "back" } } },
    plugIn: { on: { NEXT: { target: "doneBooting" }, BACK: { target: "start" } } },
    doneBooting: { on: { NEXT: { target: "chooseScan" }, BACK: { target: "plugIn" } } },
    chooseScan: { always: [{ target: "scan", when: { isEnabled: true } }, { target: "parentScan" }] },
    scan: {
      set: { isChild: true },
      entry: ["scanFromPhone"],
      on: {
        FINISHED: [{ target: "finished", when: { hasRejectedHomekitWarning: true } }, ...scanned],
        ERROR: { target: "error" },
        BACK: { target: "start" },
      },
    },
    parentScan: {
      set: { isChild: true },
      entry: ["scanFromParent"],
      on: {
        FINISHED: [{ target: "finished", when: { isDeclined: true }, actions: ["dropDevice"] }, ...scanned],
        ERROR: { target: "error" },
      },
    },
    connect: {
      request: "connect",
      done: [{ target: "getdeviceID", guard: "hasDevice" }, { target: "finished" }],
      failed: { target: "error" },
    },

    // What the parent's server needs
    getdeviceID: {
      set: { resumePoint: "ONBOARDING", isChild: true },
      ...step("getDeviceID", "probeServices", "retryGetDeviceID"),
    },
    retryGetDeviceID: again("getdeviceID"),
    probeServices: {
      request: "readParentServices",
      done: { target: "getSetupAP" },
      failed: { target: "error" },
    },
    getSetupAP: step("getSetupAP", "getPin", "retryGetSetupAP"),
    retryGetSetupAP: again("getSetupAP"),
    getPin: { always: [{ target: "btPin", when: { isEnabled: true } }, { target: "vrexPin" }] },
    btPin: step("btPin", "startServer", "retryBTPin"),
    retryBTPin: again("getPin"),
    vrexPin: step("vrexPin", "waitForPin", "retryVrexPin"),
    retryVrexPin: again("vrexPin"),
    waitForPin: { after: { 5000: { target: "getVrexPinResult" } } },
    getVrexPinResult: step("getVrexPinResult", "startServer", "retryVrexPinResult"),
    retryVrexPinResult: again("getVrexPinResult"),
    startServer: { request: "startServer", done: { target: "startClient" }, failed: { target: "error" } },

    // The new node's client
    startClient: {
      always: [{ target: "btStartClient", when: { isEnabled: true } }, { target: "vrexStartClient" }],
    },
    btStartClient: step("btStartClient", "monitorSetupStatus", "btStartClientRetry"),
    btStartClientRetry: {
      entry: ["countClientRetry"],
      always: [{ target: "error", guard: "hasRetriedClientEnough" }, { target: "startClient" }],
    },
    vrexStartClient: step("vrexStartClient", "waitForClient", "retryStartClient"),
    retryStartClient: again("vrexStartClient"),
    waitForClient: { after: { 5000: { target: "getVrexStartClientResult" } } },
    getVrexStartClientResult: step(
      "getVrexStartClientResult",
      "monitorSetupStatus",
      "retryStartClientResult",
    ),
    retryStartClientResult: again("getVrexStartClientResult"),

    monitorSetupStatus: {
      set: { resumePoint: "MONITOR" },
      request: "watchStatus",
      done: { target: "finished", actions: ["markJoined"] },
      failed: [
        { target: "finished", guard: "isRefusedAsJoined" },
        { target: "finished", when: { isEnabled: true }, actions: ["markFailed"] },
        { target: "disconnect", actions: ["markFailed"] },
      ],
    },
    // While the parent is linked to a node, no search finds it.
    disconnect: { request: "disconnect", done: { target: "finished" }, failed: { target: "finished" } },

    finished: { ...finished, entry: ["closeLink"] },
    error: { ...error, entry: ["closeLink", "closeParentLink"] },
    back,
  },
};
