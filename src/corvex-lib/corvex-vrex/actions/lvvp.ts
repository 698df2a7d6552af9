import * as v from "valibot";
import { type ActionsOf, read, write } from "../family";

export const actions = {
  /** Priority of video calls */
  "/lvvp/GetLVVPSettings": read({ isEnabled: v.boolean() }),
  "/lvvp/SetLVVPSettings": write<{ isEnabled: boolean }>(),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
