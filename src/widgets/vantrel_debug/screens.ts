import { screen } from "../../runtime/screenPaths";

const screens = {
  vantrel_debug: screen(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
