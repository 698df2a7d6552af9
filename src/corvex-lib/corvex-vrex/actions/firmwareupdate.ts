export interface FirmwareUpdateSettings {
  updatePolicy: "Manual" | "AutomaticallyCheck" | "AutomaticallyCheckAndInstall";
  /** When the router may update itself, in minutes of the day */
  autoUpdateWindow: { startMinute: number; durationMinutes: number };
}

declare module "../actions" {
  interface VrexActions {
    "/firmwareupdate/GetFirmwareUpdateSettings": Action<Empty, FirmwareUpdateSettings>;
    "/firmwareupdate/SetFirmwareUpdateSettings": Action<FirmwareUpdateSettings, Empty>;
  }
}
