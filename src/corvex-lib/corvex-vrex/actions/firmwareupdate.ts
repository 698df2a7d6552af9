import * as v from "valibot";
import { type Infer, oneOf } from "../../../runtime/schema";
import { type ActionsOf, read, write } from "../family";

export const FirmwareUpdateSettings = v.object({
  updatePolicy: oneOf<"Manual" | "AutomaticallyCheck" | "AutomaticallyCheckAndInstall">(),
  /** When the router may update itself, in minutes of the day */
  autoUpdateWindow: v.object({ startMinute: v.number(), durationMinutes: v.number() }),
});
export type FirmwareUpdateSettings = Infer<typeof FirmwareUpdateSettings>;

export const actions = {
  "/firmwareupdate/GetFirmwareUpdateSettings": read(FirmwareUpdateSettings),
  "/firmwareupdate/SetFirmwareUpdateSettings": write<FirmwareUpdateSettings>(),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
