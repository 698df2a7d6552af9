/*
 * Checks for firmware, offers it and installs it after NEXT. During setup, START first reads the
 * nodes' versions, gives an unlisted child its location, and goes on to the check only if the
 * nodes differ and the router is online. Outside setup, and on CHECK, the check comes first. A
 * check that fails or takes ten seconds is repeated once, as `retries` goes from 0 to 1; a second
 * miss ends in "finished", not "error". A failed update is told to the user before it ends in
 * "error".
 */
import type { TableOf } from "../../../runtime/machine";
import { error, finished } from "../endings";
import type { SetupContext } from "../setup/context";
import type { FirmwareEvent, parts } from "./parts";

/**
 * `checkDeviceNetwork`, `firmwareUpdateCheckFail` and `updateFound` are mere forks. They are left
 * at once through `always`, whose last entry has no condition, so a run cannot rest there.
 */
export type State =
  | "idle"
  | "getFirmwareVersions"
  | "setUserDefinedLocation"
  | "checkDeviceNetwork"
  | "testRouterOnline"
  | "checkForAvailableUpdate"
  | "firmwareUpdateCheckFail"
  | "updateFound"
  | "setupUpdateIsAvailable"
  | "updateIsAvailable"
  | "updateFirmware"
  | "updateFinished"
  | "updateFailed"
  | "finished"
  | "error";

/**
 * Both offers have the same two ways out. SKIP ends in "finished", just as a check that finds
 * nothing does.
 */
const offer = { on: { NEXT: { target: "updateFirmware" }, SKIP: { target: "finished" } } } as const;

/** Looks for new firmware, during setup only when the nodes differ, and installs it when the user agrees. */
export const table: TableOf<SetupContext, State, FirmwareEvent, typeof parts> = {
  id: "firmwareUpdateMachine",
  initial: "idle",
  states: {
    idle: {
      set: { retries: 0 },
      on: {
        CHECK: { target: "checkForAvailableUpdate" },
        START: [{ guard: "isSetup", target: "getFirmwareVersions" }, { target: "checkForAvailableUpdate" }],
      },
    },
    getFirmwareVersions: {
      request: "getFirmwareVersions",
      done: [
        { guard: "hasUnlistedChild", target: "setUserDefinedLocation" },
        { target: "checkDeviceNetwork" },
      ],
      failed: { target: "error" },
    },
    setUserDefinedLocation: {
      request: "setUserDefinedLocation",
      done: { target: "checkDeviceNetwork" },
      failed: { target: "error" },
    },
    checkDeviceNetwork: {
      always: [{ guard: "isMixedNetwork", target: "testRouterOnline" }, { target: "finished" }],
    },
    testRouterOnline: {
      request: "testRouterOnline",
      done: [{ guard: "isOnline", target: "checkForAvailableUpdate" }, { target: "error" }],
      failed: { target: "error" },
    },
    checkForAvailableUpdate: {
      request: "checkForAvailableUpdate",
      done: [{ guard: "hasUpdate", target: "updateFound" }, { target: "finished" }],
      failed: { target: "firmwareUpdateCheckFail" },
      after: { 10000: { target: "firmwareUpdateCheckFail" } },
    },
    firmwareUpdateCheckFail: {
      always: [
        { when: { retries: 0 }, target: "checkForAvailableUpdate", set: { retries: 1 } },
        { target: "finished" },
      ],
    },
    updateFound: {
      always: [{ guard: "isSetup", target: "setupUpdateIsAvailable" }, { target: "updateIsAvailable" }],
    },
    setupUpdateIsAvailable: offer,
    updateIsAvailable: offer,
    updateFirmware: {
      request: "updateFirmware",
      done: { target: "updateFinished" },
      failed: { target: "updateFailed" },
    },
    updateFailed: { request: "tellUpdateFailed", done: { target: "error" }, failed: { target: "error" } },
    updateFinished: { after: { 5000: { target: "finished" } } },
    finished,
    error,
  },
};
