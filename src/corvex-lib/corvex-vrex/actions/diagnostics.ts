/*
 * Describes the router's diagnostics actions: the scheduled reboot, and system information that is
 * requested, polled by its request id, uploaded and sent by email.
 */
import * as v from "valibot";
import { type Infer, oneOf } from "../../../runtime/schema";
import { type ActionsOf, read, takes, write } from "../family";

/**
 * The same shape is read and written. The interval may be absent even when the reboot is enabled,
 * so readers have to handle that.
 */
export const ScheduledRebootSettings = v.object({
  isScheduledRebootEnabled: v.boolean(),
  rebootInterval: v.optional(oneOf<"Weekly" | "Monthly">()),
});
export type ScheduledRebootSettings = Infer<typeof ScheduledRebootSettings>;

export const actions = {
  "/diagnostics/GetScheduledRebootSettings": read(ScheduledRebootSettings),
  "/diagnostics/SetScheduledRebootSettings": write<ScheduledRebootSettings>(),
  /** Starts collecting the system information. */
  "/diagnostics/RequestSysinfoData": read({ requestId: v.optional(v.string()) }),
  "/diagnostics/GetSysinfoRequestStatus": takes<{ requestId: string }>().gives({
    status: v.optional(v.string()),
    uploadId: v.optional(v.string()),
  }),
  /** With `Diagnostics5` for a complete collection; with `Diagnostics4` without a request id. */
  "/diagnostics/UploadSysinfoData": takes<{ requestId?: string }>().gives({
    uploadId: v.optional(v.string()),
  }),
  "/diagnostics/SendSysinfoEmail": write<{ addressList: readonly string[] }>(),
};

/**
 * Merges these paths into the shared action map, which makes them valid action paths with typed
 * requests and outputs.
 */
declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
