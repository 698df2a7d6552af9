import type { ActionPath } from "../../src/corvex-lib/corvex-vrex/actions";
import { Refusal } from "../router/call";
import type { Router } from "../router/router";
import type { NewNode } from "./newNode";

type Kind = "scan" | "connect" | "disconnect" | "version" | "pin" | "client";

interface Operation {
  requestId: string;
  /** Missing while it runs */
  outcome?: { output: unknown } | { refusal: Refusal };
}

/** A parent's own Bluetooth radio. It runs one operation at a time; the result is asked for later. */
export class ParentRadio {
  readonly #router: Router;
  /** The latest of each kind */
  readonly #operations = new Map<Kind, Operation>();
  #count = 0;

  constructor(router: Router) {
    this.#router = router;
  }

  /** The node that it is connected to */
  get node(): NewNode | undefined {
    return this.#router.world.newNodes.find(({ peripheral }) => peripheral.central === this);
  }

  /** The same for an operation that needs one */
  get connectedNode(): NewNode {
    if (!this.node) throw new Refusal("ErrorBTNotConnected");
    return this.node;
  }

  /** `work` gives the result's output, or refuses, once the time has passed. */
  start(kind: Kind, milliseconds: number, work: () => unknown): { requestId: string } {
    const { settings, world } = this.#router;
    if (settings.deviceMode !== "Master") throw new Refusal("ErrorBTUnsupportedMode");
    if ([...this.#operations.values()].some(({ outcome }) => !outcome)) {
      throw new Refusal("ErrorBTCentralAlreadyWorking");
    }
    const operation: Operation = { requestId: `bt-${++this.#count}` };
    this.#operations.set(kind, operation);
    world.clock.after(milliseconds, async () => {
      try {
        operation.outcome = { output: await work() };
      } catch (error) {
        operation.outcome = {
          refusal: error instanceof Refusal ? error : new Refusal("ErrorBTRequestFailed"),
        };
      }
    });
    return { requestId: operation.requestId };
  }

  /** Passes a request on to the connected node. */
  relay(kind: Kind, action: ActionPath, request: unknown = {}): { requestId: string } {
    const node = this.connectedNode;
    return this.start(kind, node.timing.read, async () => {
      if (this.node !== node) throw new Refusal("ErrorBTNotConnected");
      const { result, output } = await node.router.answer(action, request, true);
      if (result !== "OK") throw new Refusal(result);
      return output;
    });
  }

  isRunning(kind: Kind): boolean {
    return this.#operations.has(kind) && !this.#operations.get(kind)?.outcome;
  }

  /** `orLatest`: the request may come without an id. */
  result<Output>(kind: Kind, requestId: string | undefined, orLatest = false): Output {
    const operation = this.#operations.get(kind);
    if (!operation || (requestId === undefined ? !orLatest : requestId !== operation.requestId)) {
      throw new Refusal("ErrorInvalidBTRequestId");
    }
    const { outcome } = operation;
    if (!outcome) throw new Refusal("ErrorBTDataNotReady");
    if ("refusal" in outcome) throw outcome.refusal;
    return outcome.output as Output;
  }
}
