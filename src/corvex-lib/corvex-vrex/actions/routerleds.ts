import * as v from "valibot";
import type { Infer } from "../../../runtime/schema";
import { type ActionsOf, read, write } from "../family";

/** Some firmware sends it as a text. */
const Hour = v.union([v.number(), v.string()]);

export const LedNightMode = v.object({
  Enable: v.boolean(),
  /** Hours of the day, with `/routerleds/RouterLEDs4`: lights are off from the first to the second */
  StartingTime: v.optional(Hour),
  EndingTime: v.optional(Hour),
});
export type LedNightMode = Infer<typeof LedNightMode>;

export const actions = {
  "/routerleds/GetLedNightModeSetting": read(LedNightMode),
  "/routerleds/SetLedNightModeSetting": write<{ Enable: boolean }>(),
  "/routerleds/SetLedNightModeSetting2": write<LedNightMode>(),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
