/*
 * Lets the user pick a region and move between the list and that region's contacts. START opens
 * the list, a region's event enters its state, and BACK returns from there to the list. BACK on
 * the list ends the run.
 */
import type { TableOf } from "../../../runtime/machine";
import { finished } from "../endings";

export interface SupportContext {
  /** The key of the region's support numbers */
  selectedCountry?: string;
}

export type SupportEvent =
  "START" | "BACK" | "ASIAPACIFIC" | "MIDDLEEASTANDAFRICA" | "EUROPE" | "LATINAMERICA" | "CANADA" | "US";

export type State =
  | "idle"
  | "chooseRegion"
  | "asia"
  | "middleEastAndAfrica"
  | "europe"
  | "latinAmerica"
  | "canada"
  | "unitedStates"
  | "finished";

/**
 * Builds the state of one region. Its key is set by the state itself, so `region("Europe")` puts
 * "Europe" in place of whichever region was looked at before.
 */
const region = (selectedCountry: string) =>
  ({ set: { selectedCountry }, on: { BACK: { target: "chooseRegion" } } }) as const;

/** Leads to the support contacts of a region, from the middle of another flow. */
export const table: TableOf<SupportContext, State, SupportEvent, object> = {
  id: "contactSupportMachine",
  initial: "idle",
  states: {
    idle: { on: { START: { target: "chooseRegion" } } },
    chooseRegion: {
      on: {
        BACK: { target: "finished" },
        ASIAPACIFIC: { target: "asia" },
        MIDDLEEASTANDAFRICA: { target: "middleEastAndAfrica" },
        EUROPE: { target: "europe" },
        LATINAMERICA: { target: "latinAmerica" },
        CANADA: { target: "canada" },
        US: { target: "unitedStates" },
      },
    },
    asia: region("AsiaPacific"),
    middleEastAndAfrica: region("MiddleEastAndAfrica"),
    europe: region("Europe"),
    latinAmerica: region("LatinAmerica"),
    canada: region("Canada"),
    unitedStates: region("US"),
    finished,
  },
};
