import type { Sandbox } from "../../../../runtime/sandbox";
import { setupHelper } from "../../../../shared/setupHelper";
import { setupState } from "../../../../shared/setupState";
import { init } from "./stateManager";

export { followChild, searchNode } from "./child";
export { sharedFunctions } from "./sharedFunctions";

/** Starts the setup state and the setup helper. Only the first call counts. */
export function setupInit(sandbox: Sandbox): void {
  init(sandbox);
  setupHelper.init(sandbox);
  setupState.record();
}
