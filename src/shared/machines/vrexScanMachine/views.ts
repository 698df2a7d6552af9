import type { Views } from "../machineViewManager";
import type { SetupContext } from "../setup/context";
import type { State } from "./table";

export const views: Views<SetupContext, State> = {
  wakeUp: {},
  startScan: { screen: ({ isChild }) => (isChild ? "configuringChildren" : "newNodeConnect") },
  connect: { screen: "configuringChildren" },
  confirmDevice: {},
  disconnect: {},
};
