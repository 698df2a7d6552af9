import type { DialogOptions } from "./dialog";

interface OpenDialog<Options> {
  readonly isOpen: boolean;
  open(options?: Partial<Options>): unknown;
  updateOptions(options: Partial<Options>): void;
  clear(isCancelling?: boolean): void;
}

/** The face of a rarely used dialog, whose code comes when it is first opened. */
export class LateDialog<Options extends DialogOptions, Body extends OpenDialog<Options>> {
  readonly #load: () => Promise<new (options?: Options) => Body>;
  readonly #options: Options | undefined;
  #body: Body | undefined;
  /** The latest call to open that nothing has taken back. */
  #opening: object | undefined;

  constructor(load: () => Promise<new (options?: Options) => Body>, options?: Options) {
    this.#load = load;
    this.#options = options;
  }

  get isOpen(): boolean {
    return this.#opening !== undefined || (this.#body?.isOpen ?? false);
  }

  /** Resolves with the dialog itself. */
  async open(options?: Partial<Options>): Promise<Body> {
    const opening = {};
    this.#opening = opening;
    this.#body ??= new (await this.#load())(this.#options);
    if (this.#opening === opening) {
      this.#opening = undefined;
      this.#body.open(options);
    }
    return this.#body;
  }

  updateOptions(options: Partial<Options>): void {
    this.#body?.updateOptions(options);
  }

  clear(isCancelling?: boolean): void {
    this.#opening = undefined;
    this.#body?.clear(isCancelling);
  }
}

/** A class of such dialogs. */
export const late = <Options extends DialogOptions, Body extends OpenDialog<Options>>(
  load: () => Promise<new (options?: Options) => Body>,
) =>
  class extends LateDialog<Options, Body> {
    constructor(options?: Options) {
      super(load, options);
    }
  };
