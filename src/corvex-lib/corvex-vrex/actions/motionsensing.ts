declare module "../actions" {
  interface VrexActions {
    "/motionsensing/GetMotionSensingSettings": Action<Empty, { isMotionSensingEnabled: boolean }>;
    "/motionsensing/SetMotionSensingSettings": Action<{ isMotionSensingEnabled: boolean }, Empty>;
  }
}

export {};
