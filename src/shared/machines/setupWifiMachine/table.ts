/*
 * Runs one of two routes. Typed settings go from `setWifiSettings` to `saveAllSettings`, and
 * stored ones from `getRadioInfo` to `transferAllSettings`; if the old settings cannot be read or
 * the radios refuse them, the user is asked to type some, which joins the first route. The
 * `failed` lists are read from the top, so their order is part of the logic. Losing the connection
 * counts as an end, not an error, since new Wi-Fi settings can cut the phone off.
 */
import type { TableOf } from "../../../runtime/machine";
import { error, finished } from "../endings";
import type { SetupContext } from "../setup/context";
import type { parts, WifiEvent } from "./parts";

/**
 * `retryAllSettings` also serves `saveWifiSettings`: the mode is then sent again, and
 * `ErrorAlreadyMaster` leads back to `saveWifiSettings`. `transferAllSettings` can target itself
 * for two reasons, and each sets a flag that rules out the same reason next time:
 * `isAlreadyParent` becomes true, `transfersGuests` false. So these repeats end.
 */
export type State =
  | "idle"
  | "enterWifiSettings"
  | "enterWifiSettingsError"
  | "setWifiSettings"
  | "saveNetworkNameToCloud"
  | "saveAllSettings"
  | "retryAllSettings"
  | "saveWifiSettings"
  | "retry"
  | "getRadioInfo"
  | "getGuestNetworkInfo"
  | "transferAllSettings"
  | "retryTransferSettings"
  | "failedToReconnect"
  | "finished"
  | "error";

/**
 * `retry` takes over this SAVE and adds RETRY. SAVE builds the settings anew from what was typed,
 * while RETRY sends those already in `device`.
 */
const form = { on: { SAVE: { target: "setWifiSettings" } } } as const;
/** After a change of the Wi-Fi the request may never settle. */
const reconnectGuard = { 60000: { target: "failedToReconnect" } } as const;
/**
 * Stands first in each list that uses it, so that a lost connection is not taken for a refusal and
 * sent to `error`.
 */
const cutOff = { guard: "didFailToReconnect", target: "failedToReconnect" } as const;
/**
 * Has no guard, so it must come last wherever it is used plain. The transfer also uses it with
 * `isNotReady`, after `isNotReadyYet`: once the tries are used up, a router that is still not
 * ready ends the run there, before the radio and guest results are looked at.
 */
const giveUp = { target: "error", actions: ["keepError"] } as const;

/** Makes the new node the parent and gives it its Wi-Fi: the one that was typed, or that of the router it replaces. */
export const table: TableOf<SetupContext, State, WifiEvent, typeof parts> = {
  id: "setupWifiMachine",
  initial: "idle",
  states: {
    idle: {
      on: {
        START: [
          { guard: "hasStoredWifiAndConfirmedUpgrade", target: "getRadioInfo" },
          { when: { isWithoutInternet: true, hasEnteredWifiSettings: false }, target: "enterWifiSettings" },
          { target: "setWifiSettings" },
        ],
        TEST: { target: "getRadioInfo" },
      },
    },

    // What the user typed
    enterWifiSettings: form,
    enterWifiSettingsError: form,
    setWifiSettings: {
      entry: ["recoverWifiSettings"],
      request: "createWifiSettings",
      done: [
        { guard: "hasNetworkIDAndInternet", target: "saveNetworkNameToCloud" },
        { target: "saveAllSettings" },
      ],
      failed: giveUp,
    },
    saveNetworkNameToCloud: {
      request: "renameNetwork",
      done: { target: "saveAllSettings" },
      failed: { target: "saveAllSettings" },
    },
    saveAllSettings: {
      request: "saveAllSettings",
      after: reconnectGuard,
      done: { target: "finished" },
      failed: [
        cutOff,
        { guard: "isAlreadyMaster", target: "saveWifiSettings" },
        { guard: "isNotReadyYet", target: "retryAllSettings" },
        giveUp,
      ],
    },
    retryAllSettings: { entry: ["countRetry"], after: { 5000: { target: "saveAllSettings" } } },
    saveWifiSettings: {
      request: "saveWifiSettings",
      after: reconnectGuard,
      done: { target: "finished" },
      failed: [
        cutOff,
        { guard: "isNotReadyYet", target: "retryAllSettings" },
        { guard: "canAskToRetry", target: "retry", actions: ["keepError"] },
        giveUp,
      ],
    },
    retry: { entry: ["countRetry"], on: { ...form.on, RETRY: { target: "saveWifiSettings" } } },

    // What the old router had
    getRadioInfo: {
      set: { transfersGuests: true, isAlreadyParent: false },
      request: "getRadioInfo",
      done: { target: "getGuestNetworkInfo" },
      failed: { target: "enterWifiSettingsError" },
    },
    getGuestNetworkInfo: {
      request: "getGuestNetworkInfo",
      done: { target: "transferAllSettings" },
      failed: { target: "enterWifiSettingsError" },
    },
    transferAllSettings: {
      entry: ["renameToStoredName"],
      request: "transferAllSettings",
      on: { TRANSFERWIFISETTINGS: { target: "saveWifiSettings" } },
      after: reconnectGuard,
      done: { target: "finished", actions: ["removeStoredWifi"] },
      failed: [
        cutOff,
        { guard: "isNotReadyYet", target: "retryTransferSettings" },
        { ...giveUp, guard: "isNotReady" },
        {
          guard: "isAlreadyMaster",
          when: { isAlreadyParent: false },
          target: "transferAllSettings",
          set: { isAlreadyParent: true },
        },
        { guard: "haveRadiosFailed", target: "enterWifiSettingsError", actions: ["keepError"] },
        // Most routers undo a failed transaction as a whole, so it is sent again without the member that failed.
        { guard: "haveGuestsFailed", target: "transferAllSettings", set: { transfersGuests: false } },
        giveUp,
      ],
    },
    retryTransferSettings: { entry: ["countRetry"], after: { 5000: { target: "transferAllSettings" } } },

    failedToReconnect: { entry: ["setConnectToNewWifi"], always: { target: "finished" } },
    finished,
    error,
  },
};
