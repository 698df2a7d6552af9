import type { Router } from "../router/router";
import type { NewNode } from "./newNode";

/** The node that a router is, if it came from a box in this home. */
export const newNodeOf = (router: Router): NewNode | undefined =>
  router.world.newNodes.find((node) => node.router === router);
