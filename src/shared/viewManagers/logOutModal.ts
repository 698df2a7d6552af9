import { confirmLogOut } from "../../extensions/connectivity/overlays/confirmLogOut";
import { globalEvent } from "../../runtime/globalEvent";
import type { MachineTransition } from "../../runtime/machine";
import type { Sandbox } from "../../runtime/sandbox";
import { session } from "../../runtime/store";
import type { IceMachineContext, IceMachineEvent } from "../machines/iceMachine/context";

/** The next run of the app opens what the user chose before, such as the sign-in with the router's password. */
export async function askToLogOut(
  sandbox: Sandbox,
  { context, service }: MachineTransition<IceMachineContext, IceMachineEvent>,
): Promise<void> {
  const agrees = await confirmLogOut(sandbox);
  const { restartPath } = context;
  context.restartPath = undefined;
  if (agrees) {
    session.set("restartPath", restartPath || "/");
    globalEvent.emit("logout");
  } else if (service.currentState === "logout") service.send("BACK");
}
