import { screen } from "../../runtime/screenPaths";

const screens = {
  vantrel_homekit: screen(),
  "vantrel_homekit/chooseHome": screen(),
  "vantrel_homekit/combineRadios": screen(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
