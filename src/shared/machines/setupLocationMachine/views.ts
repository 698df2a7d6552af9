/*
 * Gives the choosing and the typing of a location their screens; `getDevices` and `saveName` have
 * none.
 */
import type { Views } from "../machineViewManager";
import type { SetupContext } from "../setup/context";
import type { State } from "./table";

export const views: Views<SetupContext, State> = {
  getDevices: {},
  setLocation: { screen: "nodeLocation", ignoresConnectionErrors: false },
  customLocation: { screen: "newNodeLocation" },
  saveName: {},
};
