import { reportFailure } from "./failures";

/**
 * Code that is loaded at its first use: `new Lazy(() => import("./body"))`. Once it is loaded, actions run
 * synchronously, so calls keep their order even when nobody awaits them. A failed load is repeated at the next use.
 */
export class Lazy<Value> {
  readonly #load: () => Promise<Value>;
  #loading: Promise<Value> | undefined;
  /** Undefined until the load has finished */
  loaded: Value | undefined;

  constructor(load: () => Promise<Value>) {
    this.#load = load;
  }

  /** Resolves with the action's result. */
  async use<Result>(action: (value: Value) => Result): Promise<Awaited<Result>> {
    this.#loading ??= this.#load().catch((error) => {
      this.#loading = undefined;
      throw error;
    });
    this.loaded ??= await this.#loading;
    return await action(this.loaded);
  }

  /** Like `use`, for a caller that does not wait: a failure is logged. */
  run(action: (value: Value) => unknown): void {
    this.use(action).catch((error) => reportFailure("a call into lazily loaded code failed", error));
  }

  /** Like `run`, but starts no load: there is nothing to close or clear in code that was never used. */
  runIfUsed(action: (value: Value) => unknown): void {
    if (this.#loading) this.run(action);
  }
}
