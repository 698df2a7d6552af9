import { screen } from "../../runtime/screenPaths";

const screens = {
  vantrel_add_devices: screen(),
  "vantrel_add_devices/factoryResetSystem": screen(),
  "vantrel_add_devices/multipleNetworks": screen(),
  "vantrel_add_devices/replaceSystemInfo": screen(),
  "vantrel_add_devices/setupSelection": screen<{ skipDfsCheck?: boolean }>(),
  "vantrel_add_devices/turnOffDfs": screen(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
