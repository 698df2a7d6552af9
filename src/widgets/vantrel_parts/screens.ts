import { screen } from "../../runtime/screenPaths";

const screens = {
  vantrel_parts: screen(),
  "vantrel_parts/form": screen(),
  "vantrel_parts/openForm": screen(),
  "vantrel_parts/longForm": screen(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
