import { globalEvent } from "../../runtime/globalEvent";
import type { Sandbox } from "../../runtime/sandbox";
import { session } from "../../runtime/store";

/** Nobody can sign in to a router that is not set up yet: the app begins anew, with its setup. */
export function leadsToSetup({ discoveredRouters }: Sandbox): boolean {
  if (discoveredRouters.getLocal()?.service.isConfigured !== false) return false;
  session.set("nativeGoToSetup", "true");
  session.set("setupPage", { path: "vantrel_login", options: { methodToCall: "startNimbra" } });
  globalEvent.emit("restartApp");
  return true;
}
