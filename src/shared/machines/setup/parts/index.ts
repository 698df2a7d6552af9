import { account } from "./account";
import { children } from "./children";
import { ending } from "./ending";
import { entering } from "./entering";
import { findingNode } from "./findingNode";
import { preparing } from "./preparing";
import { wifi } from "./wifi";

/** What the names in the table do. Each file serves the file of the same name in `steps/`. */
export const parts = {
  actions: {
    ...entering.actions,
    ...preparing.actions,
    ...findingNode.actions,
    ...wifi.actions,
    ...children.actions,
    ...ending.actions,
  },
  guards: {
    /** What the state's request has answered */
    isTrue: (_: unknown, answer: unknown) => answer === true,
    isFalse: (_: unknown, answer: unknown) => answer === false,
    ...entering.guards,
    ...preparing.guards,
    ...findingNode.guards,
    ...account.guards,
    ...wifi.guards,
    ...children.guards,
    ...ending.guards,
  },
  requests: {
    ...entering.requests,
    ...preparing.requests,
    ...findingNode.requests,
    ...account.requests,
    ...wifi.requests,
    ...children.requests,
    ...ending.requests,
  },
};
