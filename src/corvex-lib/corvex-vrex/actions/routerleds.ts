export interface LedNightMode {
  Enable: boolean;
  /** Hours of the day, with `/routerleds/RouterLEDs4`: lights are off from the first to the second */
  StartingTime?: number;
  EndingTime?: number;
}

declare module "../actions" {
  interface VrexActions {
    "/routerleds/GetLedNightModeSetting": Action<Empty, LedNightMode>;
    "/routerleds/SetLedNightModeSetting": Action<{ Enable: boolean }, Empty>;
    "/routerleds/SetLedNightModeSetting2": Action<LedNightMode, Empty>;
  }
}
