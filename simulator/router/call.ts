import type {
  ActionPath,
  Empty,
  OutputOf,
  RequestOf,
  SideEffect,
} from "../../src/corvex-lib/corvex-vrex/actions";
import type { Router } from "./router";

/** One request while the router works on it. */
export class Call {
  /** The request comes with the admin password, or from the owner's account. */
  readonly isAdmin: boolean;
  readonly sideEffects = new Set<SideEffect>();
  /** Milliseconds that the router needs for its answer */
  duration = 0;

  constructor(isAdmin: boolean) {
    this.isAdmin = isAdmin;
  }

  /** What the change will interrupt, once it has been answered. */
  interrupts(...effects: SideEffect[]): void {
    for (const effect of effects) this.sideEffects.add(effect);
  }
}

/** Answers one action; nothing to answer is an empty `output`. The router's state changes as a real one's would. */
type Answer<Path extends ActionPath> = (
  router: Router,
  request: RequestOf<Path>,
  call: Call,
) => OutputOf<Path> extends Empty ? void : OutputOf<Path>;

/** The actions of one service family. */
export type Family = { [Path in ActionPath]?: Answer<Path> };

/** Thrown by an action that refuses: the answer carries the error's name. */
export class Refusal extends Error {
  readonly output: unknown;

  constructor(result: string, output?: unknown) {
    super(result);
    this.output = output;
  }
}
