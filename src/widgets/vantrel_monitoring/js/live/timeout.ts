/** A timeout that is pending at most once. */
export class Timeout {
  readonly #milliseconds: number;
  readonly #action: () => void;
  #handle: ReturnType<typeof setTimeout> | undefined;

  constructor(milliseconds: number, action: () => void) {
    this.#milliseconds = milliseconds;
    this.#action = action;
  }

  restart(milliseconds = this.#milliseconds): void {
    this.cancel();
    this.#handle = setTimeout(this.#action, milliseconds);
  }

  cancel(): void {
    clearTimeout(this.#handle);
  }
}
