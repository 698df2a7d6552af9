import { dfs } from "../../../extensions/models/wireless";
import { navigate } from "../../../runtime/navigate";
import type { Sandbox } from "../../../runtime/sandbox";
import type { SetupContext } from "../../../shared/machines/setup/context";
import type { SetupEvent } from "../../../shared/machines/setup/events";
import { setupMachine } from "../../../shared/machines/setupMachine";

export function startSetup(event: SetupEvent, fields: Partial<SetupContext> = {}): void {
  // The choices stay on screen for a moment: a second one must not change the setup that has begun.
  if (setupMachine.currentState !== "idle") return;
  Object.assign(setupMachine.context, fields);
  setupMachine.send(event);
}

/** A new node cannot hear a parent that is on a DFS channel, so the user is warned first. */
export function addChild({ sharedModels }: Sandbox, skipDfsCheck = false): void {
  if (!skipDfsCheck && dfs.get("isDFSSupported") && dfs.get("isDFSEnabled")) {
    navigate("vantrel_add_devices/turnOffDfs");
    return;
  }
  sharedModels.devicelist?.stopPolling();
  startSetup("CHILD", { fromDashboard: true });
}
