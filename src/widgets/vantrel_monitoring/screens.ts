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
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
