/*
 * Declares the widget's two screen paths and merges their types into the shared Screens interface.
 */
import { screen } from "../../runtime/screenPaths";

const screens = {
  vantrel_notifications: screen(),
  "vantrel_notifications/helpInfo": screen(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
