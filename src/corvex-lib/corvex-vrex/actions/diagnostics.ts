export interface ScheduledRebootSettings {
  isScheduledRebootEnabled: boolean;
  rebootInterval: "Weekly" | "Monthly";
}

declare module "../actions" {
  interface VrexActions {
    "/diagnostics/GetScheduledRebootSettings": Action<Empty, ScheduledRebootSettings>;
    "/diagnostics/SetScheduledRebootSettings": Action<ScheduledRebootSettings, Empty>;
  }
}
