export interface TimeZone {
  timeZoneID: string;
  /** East of UTC, with daylight saving off */
  utcOffsetMinutes: number;
  observesDST: boolean;
  /** "(GMT-08:00) Pacific Time" */
  description: string;
}

export interface TimeSettings {
  timeZoneID: string;
  autoAdjustForDST: boolean;
  supportedTimeZones: TimeZone[];
  currentTime: string;
}

declare module "../actions" {
  interface VrexActions {
    /** The router's wall clock and its offset: "2026-10-02T18:30:00-0700" */
    "/locale/GetLocalTime": Action<Empty, { currentTime: string }>;
    "/locale/GetTimeSettings": Action<Empty, TimeSettings>;
    "/locale/SetTimeSettings": Action<{ timeZoneID: string; autoAdjustForDST: boolean }, Empty>;
  }
}
