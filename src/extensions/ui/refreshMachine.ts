import { vrex } from "../../corvex-lib/corvex-vrex";
import type { ActionPath } from "../../corvex-lib/corvex-vrex/actions";
import { Emitter } from "../../runtime/emitter";

/** Tells the user of failures. */
interface Silenceable {
  ignore: boolean;
}

/** A model, collection or transaction that keeps its answers. */
interface Source {
  readonly errorHandler: Silenceable;
  deleteCache(): void;
  fetch(): Promise<unknown>;
}

/** One thing to read: a router action, a model, or an operation of the screen. */
type RefreshStep = (
  | { action: ActionPath; params?: unknown }
  | { model: Source }
  | { method: () => Promise<unknown>; errorHandler?: Silenceable }
) & {
  /** False for an answer that is not the awaited one: the step is tried again. */
  testCondition?(response: unknown): boolean;
  /** Failed attempts of this refresh. */
  retries?: number;
  /** The last answer. */
  resp?: unknown;
  /** The last failure. */
  error?: unknown;
};

export interface RefreshContext {
  send: readonly RefreshStep[];
  /** Milliseconds between two steps. */
  nextSendTimeout: number;
  /** Milliseconds before a failed step is tried again. */
  retryTimeout: number;
  maxRetries: number;
  isSending: boolean;
  /** Set when a step has failed for good. */
  error?: { result: "Error" } | undefined;
}

export type RefreshSettings = Pick<RefreshContext, "send"> & Partial<RefreshContext>;

const machines = new Map<string, RefreshMachine>();

/**
 * Runs the steps of a refresh one after the other. It outlives the screen that started it: screens with the same
 * refresh id share one, and while it rests the latest screen's steps count.
 */
export class RefreshMachine {
  readonly event = new Emitter<{ finish: [RefreshContext]; error: [RefreshContext] }>();
  context!: RefreshContext;
  /** Ends the present wait. */
  #goOn: (() => void) | undefined;
  /** The user knows that the present step fails, and has not asked again since. */
  #isTold = false;

  static of(refreshID: string, settings: RefreshSettings): RefreshMachine {
    const machine = machines.get(refreshID) ?? new RefreshMachine();
    machines.set(refreshID, machine);
    if (!machine.context?.isSending) {
      const usual = { nextSendTimeout: 0, retryTimeout: 5000, maxRetries: 3 };
      machine.context = { ...usual, ...settings, isSending: false };
    }
    return machine;
  }

  /** Starts a refresh. One that waits for its next attempt or step goes on at once. */
  send(_event: "SEND"): void {
    this.#isTold = false;
    if (this.context.isSending) this.#goOn?.();
    else void this.#run(this.context);
  }

  async #run(context: RefreshContext): Promise<void> {
    context.isSending = true;
    context.error = undefined;
    for (const step of context.send) Object.assign(step, { retries: 0, error: undefined });
    for (const [index, step] of context.send.entries()) {
      if (index > 0) await this.#wait(context.nextSendTimeout);
      let isSilent = this.#isTold;
      while (!(await attempt(step, isSilent))) {
        // Who taps during a silent attempt is told of the next failure.
        if (!isSilent) this.#isTold = true;
        step.retries = (step.retries ?? 0) + 1;
        if (step.retries > context.maxRetries) {
          context.error = { result: "Error" };
          break;
        }
        await this.#wait(context.retryTimeout);
        isSilent = this.#isTold;
      }
      if (context.error) break;
      this.#isTold = false;
    }
    context.isSending = false;
    this.event.emit(context.error ? "error" : "finish", context);
  }

  #wait(time: number): Promise<void> {
    return new Promise((resolve) => {
      const timer = setTimeout(() => this.#goOn?.(), time);
      this.#goOn = () => {
        clearTimeout(timer);
        this.#goOn = undefined;
        resolve();
      };
    });
  }
}

/** True when the step has its answer. A repeat is `isSilent`: the user may be on another screen by now. */
async function attempt(step: RefreshStep, isSilent: boolean): Promise<boolean> {
  const errorHandler =
    "model" in step ? step.model.errorHandler : "method" in step ? step.errorHandler : undefined;
  if (errorHandler) errorHandler.ignore = isSilent;
  try {
    const response = await read(step);
    const isAwaited = step.testCondition?.(response) ?? true;
    step[isAwaited ? "resp" : "error"] = response;
    return isAwaited;
  } catch (error) {
    step.error = error;
    return false;
  } finally {
    if (errorHandler) errorHandler.ignore = false;
  }
}

function read(step: RefreshStep): Promise<unknown> {
  if ("method" in step) return step.method();
  if ("model" in step) {
    step.model.deleteCache();
    return step.model.fetch();
  }
  vrex.cache.clear(step.action);
  return vrex.send(step.action, step.params as never);
}
