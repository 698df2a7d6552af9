import { screen } from "../../runtime/screenPaths";

const screens = {
  "vantrel_bridgemode/index": screen<{ title?: string }>(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
