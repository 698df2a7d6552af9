/*
 * Declares the filter's screen paths and merges them into the shared `Screens` interface, so that
 * paths and options are type-checked. The two inner screens need the draft as their `model`.
 */
import type { MacFilterModel } from "../../extensions/models/wireless/macFilter";
import { screen } from "../../runtime/screenPaths";

const screens = {
  vantrel_mac_filtering: screen(),
  "vantrel_mac_filtering/macFilterModeView": screen<{ model: MacFilterModel }>(),
  "vantrel_mac_filtering/deviceListView": screen<{ model: MacFilterModel }>(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
