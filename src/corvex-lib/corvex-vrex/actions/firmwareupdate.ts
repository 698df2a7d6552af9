/*
 * Describes the router's firmware update actions: looking for an update, starting it, following
 * its progress and choosing the update policy. One check answer covers a single router and a mesh
 * through two optional fields, so a reader has to look at both. Starting an update returns no
 * progress; that comes from a separate read.
 */
import * as v from "valibot";
import { type Infer, oneOf } from "../../../runtime/schema";
import { type ActionsOf, read, write } from "../family";

/**
 * A window with `startMinute` 120 and `durationMinutes` 240 runs from 2:00 to 6:00.
 */
export const FirmwareUpdateSettings = v.object({
  updatePolicy: oneOf<"Manual" | "AutomaticallyCheck" | "AutomaticallyCheckAndInstall">(),
  /** When the router may update itself, in minutes of the day */
  autoUpdateWindow: v.optional(v.object({ startMinute: v.number(), durationMinutes: v.number() })),
});
export type FirmwareUpdateSettings = Infer<typeof FirmwareUpdateSettings>;

const AvailableUpdate = v.object({ firmwareVersion: v.string() });
export type AvailableUpdate = Infer<typeof AvailableUpdate>;

/**
 * "No update" can arrive as a missing field or `false`, and for a node also as an empty string. A
 * truthiness test covers them all and leaves the object with the version.
 */
export const UpdateCheck = v.object({
  /** Of a single router */
  availableUpdate: v.optional(v.union([AvailableUpdate, v.literal(false)])),
  /** Of a mesh: one entry for each node */
  firmwareUpdateStatus: v.optional(
    v.array(
      v.object({
        deviceUUID: v.string(),
        /** Missing or empty for a node that is up to date */
        availableUpdate: v.optional(v.union([AvailableUpdate, v.literal(false), v.literal("")])),
      }),
    ),
  ),
});
export type UpdateCheck = Infer<typeof UpdateCheck>;

export type UpdatePhase =
  "Idle" | "StartingDownload" | "Checking" | "Downloading" | "Installing" | "Rebooting" | "Failed";

/**
 * `percent` may be absent in any phase, so the phase has to carry the state.
 */
export const UpdateProgress = v.object({ percent: v.optional(v.number()), phase: oneOf<UpdatePhase>() });
export type UpdateProgress = Infer<typeof UpdateProgress>;

export const actions = {
  "/firmwareupdate/GetAvailableUpdate": read(UpdateCheck),
  "/firmwareupdate/StartUpdate": write(),
  "/firmwareupdate/GetUpdateProgress": read(UpdateProgress),
  "/firmwareupdate/GetFirmwareUpdateSettings": read(FirmwareUpdateSettings),
  "/firmwareupdate/SetFirmwareUpdateSettings": write<FirmwareUpdateSettings>(),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
