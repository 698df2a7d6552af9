import * as v from "valibot";
import { type Infer, oneOf } from "../../../runtime/schema";
import { type ActionsOf, read, write } from "../family";

export const ScheduledRebootSettings = v.object({
  isScheduledRebootEnabled: v.boolean(),
  rebootInterval: oneOf<"Weekly" | "Monthly">(),
});
export type ScheduledRebootSettings = Infer<typeof ScheduledRebootSettings>;

export const actions = {
  "/diagnostics/GetScheduledRebootSettings": read(ScheduledRebootSettings),
  "/diagnostics/SetScheduledRebootSettings": write<ScheduledRebootSettings>(),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
