/*
 * Gives four states of the child setup their screens; `getdeviceID` and `monitorSetupStatus` are
 * listed without one.
 */
import type { Views } from "../machineViewManager";
import type { SetupContext } from "../setup/context";
import type { State } from "./table";

export const views: Views<SetupContext, State> = {
  placementTip: { screen: "placementTip" },
  plugIn: { screen: "plugNode" },
  doneBooting: { screen: "doneBooting" },
  scan: { screen: "configuringChildren" },
  getdeviceID: {},
  monitorSetupStatus: {},
};
