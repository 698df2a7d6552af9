/*
 * Declares the dashboard's three paths and merges their types into the shared Screens interface;
 * only the first names parameters.
 */
import { screen } from "../../runtime/screenPaths";

const screens = {
  vantrel_homescreen: screen<{ notCached?: boolean; isLoggingIn?: boolean }>(),
  "vantrel_homescreen/helpInfo": screen(),
  "vantrel_homescreen/internetSlow": screen(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
