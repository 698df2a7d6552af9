import { dfs } from "../../../extensions/models/wireless";
import { navigate } from "../../../runtime/navigate";
import type { Sandbox } from "../../../runtime/sandbox";
import { setupMachine } from "../../../shared/machines/setupMachine";

/** A new node cannot hear a parent that is on a DFS channel, so the user is warned first. */
export function addChild({ sharedModels }: Sandbox, skipDfsCheck = false): void {
  if (!skipDfsCheck && dfs.get("isDFSSupported") && dfs.get("isDFSEnabled")) {
    navigate("vantrel_add_devices/turnOffDfs");
    return;
  }
  sharedModels.devicelist?.stopPolling();
  setupMachine.begin("CHILD", { fromDashboard: true });
}
