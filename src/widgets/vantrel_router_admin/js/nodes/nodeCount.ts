import { postSetupMachine } from "../../../../shared/machines/postSetupMachine";

/** Nodes that a setup has just added count before the router lists them. */
export function nodeCount(listed: number): number {
  const { waitingChildren, expectedRouterCount = listed } = postSetupMachine.context;
  return waitingChildren.length > 0 ? expectedRouterCount : listed;
}
