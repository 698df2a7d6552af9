import { globalEvent } from "../../../runtime/globalEvent";
import type { Sandbox } from "../../../runtime/sandbox";
import { screenExists } from "../../../runtime/screenExists";
import { session } from "../../../runtime/store";

/** Whether new products can be set up with this app */
export const canSetUp = (): boolean => screenExists("vantrel_nodes_setup/startSetup");

/** Nobody can sign in to a router that is not set up yet: the app begins anew, with its setup. */
export function leadsToSetup({ discoveredRouters }: Sandbox): boolean {
  if (!canSetUp() || discoveredRouters.getLocal()?.service.isConfigured !== false) return false;
  session.set("nativeGoToSetup", "true");
  session.set("setupPage", { path: "vantrel_login", options: { methodToCall: "startNimbra" } });
  globalEvent.emit("restartApp");
  return true;
}
