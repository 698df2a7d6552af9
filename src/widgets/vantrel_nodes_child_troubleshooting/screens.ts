import { screen } from "../../runtime/screenPaths";
import type { OfflineNode } from "../../shared/troubleshooting/offlineNode";

const screens = {
  /** Without a node it goes on with the last one. */
  vantrel_nodes_child_troubleshooting: screen<{ networkDevice?: OfflineNode }>(),
  "vantrel_nodes_child_troubleshooting/troubleSolution": screen<{
    networkDevice: OfflineNode;
    templateToRender: "moveNode" | "restartNode";
  }>(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
