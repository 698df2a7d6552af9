declare module "../actions" {
  interface VrexActions {
    /** Priority of video calls */
    "/lvvp/GetLVVPSettings": Action<Empty, { isEnabled: boolean }>;
    "/lvvp/SetLVVPSettings": Action<{ isEnabled: boolean }, Empty>;
  }
}

export {};
