import { screen } from "../../runtime/screenPaths";

const screens = {
  /** `notification`: opened from a push message */
  vantrel_tallyo: screen<{ notification?: boolean }>(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
