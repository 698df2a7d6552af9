import { screen } from "../../runtime/screenPaths";
import { withTools } from "../../runtime/settings";

const screens = {
  vantrel_debug: screen(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default withTools ? screens : {};
