import type { MachineTransition } from "../../runtime/machine";
import { screen } from "../../runtime/screenPaths";

const screens = {
  vantrel_setup: screen<{ machine?: MachineTransition }>(),
  "vantrel_setup/successSetup": screen(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
