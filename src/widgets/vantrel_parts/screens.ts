import { screen } from "../../runtime/screenPaths";
import { withTools } from "../../runtime/settings";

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

export default withTools ? screens : {};
