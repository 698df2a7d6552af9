import { screen } from "../../runtime/screenPaths";

const screens = {
  vantrel_help: screen<{ helpOption?: string }>(),
  "vantrel_help/about": screen(),
  "vantrel_help/legal": screen(),
  "vantrel_help/privacyPledge": screen(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
