import type { WanSchedule } from "./parentalcontrol";
import type { RadioID } from "./wirelessap";

export interface WirelessSchedulerSettings {
  isWirelessSchedulerEnabled: boolean;
  wirelessSchedule: WanSchedule;
  configuredRadios: RadioID[];
  configurableRadios: RadioID[];
}

declare module "../actions" {
  interface VrexActions {
    "/wirelessscheduler/GetWirelessSchedulerSettings": Action<Empty, WirelessSchedulerSettings>;
  }
}
