import * as v from "valibot";
import { type ActionsOf, read, write } from "../family";

export const actions = {
  "/homekit/GetHomeKitSettings": read({ isEnabled: v.boolean(), isPaired: v.boolean() }),
  "/homekit/SetHomeKitSettings": write<{ isEnabled: boolean }>(),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
