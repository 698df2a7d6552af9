import * as v from "valibot";
import { type ActionsOf, read, write } from "../family";

export const actions = {
  "/motionsensing/GetMotionSensingSettings": read({ isMotionSensingEnabled: v.boolean() }),
  "/motionsensing/SetMotionSensingSettings": write<{ isMotionSensingEnabled: boolean }>(),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
