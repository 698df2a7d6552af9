export interface PowerTableSettings {
  isPowerTableSelectable: boolean;
  country: string;
  supportedCountries: string[];
}

declare module "../actions" {
  interface VrexActions {
    "/powertable/GetPowerTableSettings": Action<Empty, PowerTableSettings>;
    /** Puts every radio back to automatic channel and width. */
    "/powertable/SetPowerTableSettings": Action<{ country: string }, Empty>;
  }
}
