/*
 * Reads the device list, decides from it how the node gets its name, and saves that name in two
 * requests, one after the other. Both waiting states lead back to `getDevices`, so every pass
 * reads the list afresh and decides again. They share `retries`, which START sets to 0.
 */
import type { TableOf } from "../../../runtime/machine";
import { error, finished } from "../endings";
import type { SetupContext } from "../setup/context";
import type { LocationEvent, parts } from "./parts";

/**
 * `autosetLocation` passes straight on to `saveName`, while `setLocation` and `customLocation`
 * wait for an event. `onboardedSetLocation` ends in `finished` even if its request fails, since
 * names are not worth losing a setup that worked.
 */
export type State =
  | "idle"
  | "getDevices"
  | "onboardedSetLocation"
  | "waitForChildren"
  | "waitForChild"
  | "autosetLocation"
  | "setLocation"
  | "customLocation"
  | "saveName"
  | "saveLocation"
  | "finished"
  | "error";

/**
 * Shared by both saves. If the name fails, the location is not tried.
 */
const notSaved = { target: "error", actions: ["keepError"] } as const;

/**
 * Gives a node that has joined its name, which the router stores as its location too. A node that was not reached ends
 * the run with `device.didFailToReconnect`, and with `error` when the list of devices could not be read.
 */
export const table: TableOf<SetupContext, State, LocationEvent, typeof parts> = {
  id: "setupLocationMachine",
  initial: "idle",
  states: {
    idle: { on: { START: { target: "getDevices", set: { retries: 0 } } } },
    getDevices: {
      request: "getDevices",
      done: [
        { guard: "supportsAutoOnboardAndIsChild", target: "onboardedSetLocation" },
        { when: { isChild: true, managedDevice: false }, guard: "mayBeListedLate", target: "waitForChild" },
        { target: "finished", guard: "isUnlisted", actions: ["markUnreachable"] },
        { when: { simpleSetup: true }, target: "autosetLocation" },
        { target: "setLocation" },
      ],
      failed: { target: "finished", actions: ["markUnreachable", "keepError"] },
    },
    onboardedSetLocation: {
      always: { guard: "areChildrenMissing", target: "waitForChildren" },
      request: "nameOnboardedChildren",
      done: { target: "finished" },
      failed: { target: "finished" },
    },
    waitForChildren: { entry: ["countWait"], after: { 20000: { target: "getDevices" } } },
    waitForChild: { entry: ["countWait"], after: { 3000: { target: "getDevices" } } },
    autosetLocation: { entry: ["autosetLocation"], always: { target: "saveName" } },
    setLocation: { on: { SAVE: { target: "saveName" }, CUSTOM: { target: "customLocation" } } },
    customLocation: { on: { SAVE: { target: "saveName" }, BACK: { target: "setLocation" } } },
    saveName: { request: "saveName", done: { target: "saveLocation" }, failed: notSaved },
    saveLocation: { request: "saveLocation", done: { target: "finished" }, failed: notSaved },
    finished,
    error,
  },
};
