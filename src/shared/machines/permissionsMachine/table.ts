/*
 * Obtains the location service and then the location permission, with `checkPermissions` as the
 * hub. Each success sets a flag in the context and returns to the hub, which picks the next thing
 * lacking or goes to `finished`. A refusal or a failed request leads to `waitForUser`, where
 * ENABLE starts the round again. BACK ends in `error` from the two states that wait for an answer,
 * but from the privacy pledge it only returns to the hub.
 */
import type { TableOf } from "../../../runtime/machine";
import { error, finished } from "../endings";
import type { PermissionsContext, PermissionsEvent, parts } from "./parts";

export type State =
  | "idle"
  | "checkPermissions"
  | "checkLocationService"
  | "showLocationDisable"
  | "checkLocation"
  | "requestLocationMessage"
  | "requestLocation"
  | "waitForUser"
  | "privacyPledge"
  | "finished"
  | "error";

/**
 * Shared by the check and the request. The flag has to be set along with the step to
 * `checkPermissions`; without it the hub would send the machine to `checkLocation` again and the
 * two would circle. Any other answer to the request goes back to `checkLocation`, which reads the
 * status afresh.
 */
const granted = { guard: "isGranted", target: "checkPermissions", set: { hasLocation: true } } as const;

/** A phone tells the name of its Wi-Fi only while its location service is on and the app may use it. */
export const table: TableOf<PermissionsContext, State, PermissionsEvent, typeof parts> = {
  id: "permissionsMachine",
  initial: "idle",
  states: {
    idle: { on: { START: { target: "checkPermissions" } } },
    checkPermissions: {
      always: [
        { guard: "doesNotHaveLocationServiceAndNeedsLocationService", target: "checkLocationService" },
        { guard: "doesNotHaveLocationAndNeedsLocation", target: "checkLocation" },
        { target: "finished" },
      ],
    },
    checkLocationService: {
      request: "checkLocationService",
      done: [
        { guard: "isEnabled", target: "checkPermissions", set: { hasLocationService: true } },
        { target: "showLocationDisable" },
      ],
      failed: { target: "showLocationDisable" },
    },
    showLocationDisable: { after: { 2000: { target: "waitForUser" } } },
    checkLocation: {
      request: "checkLocation",
      done: [granted, { guard: "canRequest", target: "requestLocationMessage" }, { target: "waitForUser" }],
      failed: { target: "waitForUser" },
    },
    requestLocationMessage: {
      on: {
        NEXT: { target: "requestLocation" },
        HELP: { target: "privacyPledge" },
        BACK: { target: "error" },
      },
    },
    requestLocation: {
      request: "requestLocation",
      done: [granted, { target: "checkLocation" }],
      failed: { target: "checkLocation" },
    },
    waitForUser: {
      on: {
        ENABLE: { target: "checkPermissions" },
        HELP: { target: "privacyPledge" },
        BACK: { target: "error" },
      },
    },
    privacyPledge: { on: { BACK: { target: "checkPermissions" } } },
    finished,
    error,
  },
};
