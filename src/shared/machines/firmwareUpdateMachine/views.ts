import type { Views } from "../machineViewManager";
import type { SetupContext } from "../setup/context";
import type { State } from "./table";

export const views: Views<SetupContext, State> = {
  /** The screen stays during the update, and shows its `progressUpdate`. */
  setupUpdateIsAvailable: { screen: "firmwareUpdateAvailable" },
  updateIsAvailable: { screen: "firmwareUpdateAvailable" },
  updateFirmware: { ignoresConnectionErrors: true },
};
