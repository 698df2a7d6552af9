import * as v from "valibot";
import { lenientArray, oneOf } from "../../../runtime/schema";
import { type ActionsOf, read, write } from "../family";

const devices = { deviceIDs: v.optional(lenientArray(v.string())) };

export const actions = {
  "/motionsensing/GetMotionSensingSettings": read({
    isMotionSensingEnabled: v.boolean(),
    configurationFile: v.optional(v.number()),
  }),
  "/motionsensing/SetMotionSensingSettings": write<{ isMotionSensingEnabled: boolean }>(),
  "/motionsensing/GetActiveMotionSensingBots": read(devices),
  "/motionsensing/GetAvailableMotionSensingBots": read(devices),
  "/motionsensing/GetMotionSensingCapableSlaves": read(devices),
  "/motionsensing/StartMotionSensingBotScanning": write(),
  "/motionsensing/GetBotScanningStatus": read({
    remainingScanTime: v.optional(v.union([v.number(), v.string()])),
    status: v.optional(oneOf<"" | "Running" | "Success" | "Error">()),
  }),
  "/motionsensing/AddMotionSensingBots": write<{ deviceIDs: string[] }>(),
  "/motionsensing/RemoveMotionSensingBots": write<{ deviceIDs: string[] }>(),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
