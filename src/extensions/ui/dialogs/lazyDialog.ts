import { Lazy } from "../../../runtime/lazy";
import type { DialogOptions } from "./dialog";

interface OpenDialog<Options> {
  readonly isOpen: boolean;
  open(options?: Partial<Options>): unknown;
  updateOptions(options: Partial<Options>): void;
  clear(isCancelling?: boolean): void;
}

/** The face of a rarely used dialog, whose code comes when it is first opened. */
class LazyDialog<Options extends DialogOptions, Body extends OpenDialog<Options>> {
  readonly #body: Lazy<Body>;
  /** The latest call to open that nothing has taken back. */
  #opening: object | undefined;

  constructor(load: () => Promise<new (options?: Options) => Body>, options?: Options) {
    this.#body = new Lazy(async () => new (await load())(options));
  }

  get isOpen(): boolean {
    return this.#opening !== undefined || (this.#body.loaded?.isOpen ?? false);
  }

  /** Resolves with the dialog itself. */
  open(options?: Partial<Options>): Promise<Body> {
    const opening = {};
    this.#opening = opening;
    return this.#body.use((body) => {
      if (this.#opening === opening) {
        this.#opening = undefined;
        body.open(options);
      }
      return body;
    });
  }

  updateOptions(options: Partial<Options>): void {
    this.#body.loaded?.updateOptions(options);
  }

  clear(isCancelling?: boolean): void {
    this.#opening = undefined;
    this.#body.loaded?.clear(isCancelling);
  }
}

/** A class of such dialogs. */
export const lazyDialog = <Options extends DialogOptions, Body extends OpenDialog<Options>>(
  load: () => Promise<new (options?: Options) => Body>,
) =>
  class extends LazyDialog<Options, Body> {
    constructor(options?: Options) {
      super(load, options);
    }
  };
