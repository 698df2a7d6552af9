import type { LonelyViewType } from "../../extensions/motion/motion";
import { screen } from "../../runtime/screenPaths";

const screens = {
  vantrel_monitoring: screen<{
    /** A tapped alert has led here: sensing is switched on if it was off. */
    shouldShowLiveView?: boolean;
    /** Devices were just added or removed, so the engine restarts. */
    skipError?: boolean;
  }>(),
  "vantrel_monitoring/helpInfo": screen(),
  "vantrel_monitoring/tips": screen(),
  "vantrel_monitoring/historical": screen<{
    /** The device to show; false for all */
    historyDeviceId?: string | false;
  }>(),
  "vantrel_monitoring/calendar": screen(),
  "vantrel_monitoring/settings": screen(),
  "vantrel_monitoring/sensitivity": screen(),
  "vantrel_monitoring/scheduleList": screen(),
  "vantrel_monitoring/scheduleEdit": screen(),
  "vantrel_monitoring/manageDevices": screen(),
  "vantrel_monitoring/deviceList": screen(),
  "vantrel_monitoring/addDeviceTips": screen(),
  "vantrel_monitoring/addDeviceHelp": screen(),
  "vantrel_monitoring/addDevicesIntroOneNode": screen(),
  "vantrel_monitoring/lonelyDevice": screen<{ lonelyViewType?: LonelyViewType }>(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
