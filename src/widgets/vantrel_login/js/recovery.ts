import type { DiscoveredRouter } from "../../../extensions/discoveredRouters/discoveredRouters";

/** What the screens that replace a router's password hand to each other */
export const recovery: {
  /** The router whose password is replaced */
  router: DiscoveredRouter | undefined;
  /** The recovery began where a router joins an account, and goes back there when it is done. */
  isForAssociation: boolean;
} = { router: undefined, isForAssociation: false };

/** The key stands on the bottom of mesh nodes alone. */
export const hasRecoveryKey = (router?: DiscoveredRouter) => !router || Boolean(router.info.isNodes);
