declare module "../actions" {
  interface VrexActions {
    "/homekit/GetHomeKitSettings": Action<Empty, { isEnabled: boolean; isPaired: boolean }>;
    "/homekit/SetHomeKitSettings": Action<{ isEnabled: boolean }, Empty>;
  }
}

export {};
