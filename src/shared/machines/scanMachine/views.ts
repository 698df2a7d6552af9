import type { Views } from "../machineViewManager";
import type { SetupContext } from "../setup/context";
import type { State } from "./table";

export const views: Views<SetupContext, State> = {
  startScan: { screen: ({ isChild }) => (isChild ? "configuringChildren" : "searchNode") },
  errorNoCables: { screen: "errorNoCables" },
  errorTooManyCables: { screen: "errorTooManyCables" },
  whatIsANode: { screen: "whatIsANode" },
};
