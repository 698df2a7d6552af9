import { screen } from "../../runtime/screenPaths";
import { withTools } from "../../runtime/settings";
import type { HomeDevice } from "./js/devices";

const screens = {
  vantrel_home_devices: screen(),
  "vantrel_home_devices/device": screen<{ device: HomeDevice | undefined }>(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default withTools ? screens : {};
