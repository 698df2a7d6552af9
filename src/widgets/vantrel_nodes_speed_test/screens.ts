import { screen } from "../../runtime/screenPaths";

interface Mode {
  /** The slow-internet wizard has opened the check, and the screens lead back to it. */
  troubleshooting?: boolean;
}

const screens = {
  vantrel_nodes_speed_test: screen<Mode>(),
  "vantrel_nodes_speed_test/helpInfo": screen(),
  "vantrel_nodes_speed_test/intro": screen<Mode>(),
  "vantrel_nodes_speed_test/introThirdParty": screen<Mode>(),
  "vantrel_nodes_speed_test/selection": screen<Mode>(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
