import type { NetworkDevice } from "../sharedFunctions/nodes";

/** An offline node, as a push or the node tree names it */
export interface OfflineNode extends NetworkDevice {
  friendlyName?: string | undefined;
  ssid?: string | undefined;
  networkId?: string | undefined;
}
