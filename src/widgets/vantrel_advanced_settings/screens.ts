import { screen } from "../../runtime/screenPaths";

const screens = {
  vantrel_advanced_settings: screen(),
  /** `helpOption`: "portSettings" or "macFiltering" unfolds that section. */
  "vantrel_advanced_settings/helpInfo": screen<{ helpOption?: string }>(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
