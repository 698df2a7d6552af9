import type { Family } from "../call";

export const motionsensing: Family = {
  "/motionsensing/GetMotionSensingSettings": ({ settings }) => settings.motionSensing,
  "/motionsensing/SetMotionSensingSettings": ({ settings }, { isMotionSensingEnabled }) => {
    settings.motionSensing = { isMotionSensingEnabled };
  },
};
