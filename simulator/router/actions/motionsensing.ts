/*
 * Answers for the motion sensing switch and the devices that take part, and includes the scan
 * actions so that the whole service is one family. Changing the switch stores it first and then
 * tells the motion engine, if there is one.
 */
import { engineOf } from "../../cloud/motion/engine";
import { type Family, Refusal } from "../call";
import { sensingOf } from "../sensing";
import { motionScan } from "./motionScan";

export const motionsensing: Family = {
  "/motionsensing/GetMotionSensingSettings": ({ settings }) => ({
    ...settings.motionSensing,
    configurationFile: 0,
  }),
  "/motionsensing/SetMotionSensingSettings": (router, request) => {
    // Any field besides the switch lands in `unknown` and refuses the request. The answer of the
    // get action can therefore not be sent back as it is, because it also carries
    // `configurationFile`.
    const { isMotionSensingEnabled, ...unknown } = request;
    if (typeof isMotionSensingEnabled !== "boolean" || Object.keys(unknown).length > 0)
      throw new Refusal("_ErrorInvalidInput");
    router.settings.motionSensing = { isMotionSensingEnabled };
    engineOf(router)?.followRouter();
  },
  "/motionsensing/GetActiveMotionSensingBots": (router) => ({ deviceIDs: sensingOf(router).bots }),
  "/motionsensing/GetMotionSensingCapableSlaves": (router) => ({
    deviceIDs: router.devices.nodes
      .filter(({ isAuthority, deviceID }) => !isAuthority && !sensingOf(router).incapable.includes(deviceID))
      .map(({ deviceID }) => deviceID),
  }),
  ...motionScan,
};
