/*
 * Gives the list of regions its own screen and the six regions a shared one, told apart by
 * `selectedCountry` in the context.
 */
import type { Views } from "../machineViewManager";
import type { State, SupportContext } from "./table";

const numbers = { screen: "vantrel_router_admin/selectedCountry" } as const;

export const views: Views<SupportContext, State> = {
  chooseRegion: { screen: "vantrel_router_admin/chooseRegion" },
  asia: numbers,
  middleEastAndAfrica: numbers,
  europe: numbers,
  latinAmerica: numbers,
  canada: numbers,
  unitedStates: numbers,
};
