import type { TableOf } from "../../../runtime/machine";
import { back, error, finished } from "../endings";
import type { SetupContext } from "../setup/context";
import type { parts } from "./parts";

export type State =
  | "idle"
  | "startScan"
  | "notFound"
  | "selectParent"
  | "selectChildren"
  | "errorNoCables"
  | "errorTooManyCables"
  | "whatIsANode"
  | "finished"
  | "error"
  | "back";

export type Event =
  "START" | "NOTFOUND" | "TOOMANYCABLES" | "NOCABLES" | "FINISHED" | "NEXT" | "HELP" | "BACK";

/** A run that ends in `finished` with an empty `device` has found no node. */
export const table: TableOf<SetupContext, State, Event, typeof parts> = {
  id: "scanMachine",
  initial: "idle",
  states: {
    idle: { on: { START: { target: "startScan", set: { hasScanned: true, hasSeenNoCables: false } } } },
    startScan: {
      set: { device: {} },
      entry: ["logStart"],
      request: "scan",
      done: { actions: ["sendOutcome"] },
      failed: { target: "error" },
      on: {
        NOTFOUND: { target: "notFound" },
        TOOMANYCABLES: { target: "errorTooManyCables" },
        FINISHED: { target: "finished" },
        NEXT: [{ target: "selectChildren", when: { isChild: true } }, { target: "selectParent" }],
      },
    },
    notFound: { set: { device: {} }, after: { 200: { target: "finished", actions: ["logNotFound"] } } },
    selectParent: {
      entry: ["selectParent"],
      on: {
        NEXT: { target: "finished" },
        NOCABLES: { target: "errorNoCables" },
        TOOMANYCABLES: { target: "errorTooManyCables" },
      },
    },
    selectChildren: { entry: ["selectChildren"], on: { NEXT: { target: "finished" } } },
    errorNoCables: {
      // A node that is set up already stays unheard, with its cable. The screen for no node at all explains the reset.
      always: { when: { hasSeenNoCables: true }, target: "notFound" },
      on: { NEXT: { target: "startScan", set: { hasSeenNoCables: true } }, BACK: { target: "back" } },
    },
    errorTooManyCables: {
      on: { NEXT: { target: "startScan" }, HELP: { target: "whatIsANode" }, BACK: { target: "back" } },
    },
    whatIsANode: { on: { BACK: { target: "errorTooManyCables" } } },
    finished,
    error,
    back,
  },
};
