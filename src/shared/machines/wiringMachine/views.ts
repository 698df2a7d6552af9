/*
 * Pairs each state of the wiring flow with the screen to show for it; the two names can differ, as
 * when previousInternet opens chooseSetup and plugIn opens plugNode.
 */
import type { Views } from "../machineViewManager";
import type { SetupContext } from "../setup/context";
import type { State } from "./table";

export const views: Views<SetupContext, State> = {
  chooseRouterType: { screen: "chooseRouterType" },
  previousInternet: { screen: "chooseSetup" },
  explainDifference: { screen: "explainDifference" },
  unplugRouter: { screen: "unplugRouterAddition" },
  plugIn: { screen: "plugNode" },
  placeInTheOpen: { screen: "placeInTheOpen" },
  avoidHiding: { screen: "avoidHiding" },
  connectToModem: { screen: "connectModem" },
};
