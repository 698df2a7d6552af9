import { screen } from "../../runtime/screenPaths";
import type { OfflineNode } from "../../shared/troubleshooting/offlineNode";

export interface OfflineParent {
  networkDevice: OfflineNode;
  /** Opened from within the signed-in app: the first step has a back arrow in place of the menu. */
  backButton?: boolean;
  /** Where the first step leads back to; by default the list of networks */
  path?: "vantrel_router_admin";
}

const screens = {
  /** Without a node it goes on with the last one. */
  vantrel_nodes_parent_troubleshooting: screen<{ additionalData?: OfflineParent }>(),
  "vantrel_nodes_parent_troubleshooting/contactISP": screen<{ additionalData: OfflineParent }>(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
