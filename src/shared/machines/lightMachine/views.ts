/*
 * Gives the light machine's states their screens, shared between colours. The table has no direct
 * step between two states with the same screen, so the view manager's skipping of a repeated path
 * does not swallow a change.
 */
import type { Views } from "../machineViewManager";
import type { SetupContext } from "../setup/context";
import type { State } from "./table";

export const views: Views<SetupContext, State> = {
  chooseColor: { screen: "helpLightSelectColor" },
  blue: { screen: "helpLightState" },
  purple: { screen: "helpLightState" },
  red: { screen: "helpLightState" },
  blueBlinking: { screen: "helpLightIsBlinking" },
  purpleBlinking: { screen: "helpLightIsBlinking" },
  redBlinking: { screen: "helpLightIsBlinking" },
  blueSolid: { screen: "helpLightIsSolid" },
  purpleSolid: { screen: "helpLightIsSolid" },
  redSolid: { screen: "helpLightIsSolid" },
  yellow: { screen: "helpLightIsSolid" },
};
