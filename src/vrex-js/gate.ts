/**
 * Holds requests while the phone changes networks. It opens by itself after a timeout, in case its closer never
 * does; waiting requests then take the current route.
 */
export class Gate {
  static readonly longest = 60_000;
  #closed: { opened: Promise<void>; open: () => void } | undefined;

  close(): void {
    if (this.#closed) return;
    let resolve = () => {};
    const opened = new Promise<void>((done) => {
      resolve = done;
    });
    const timer = setTimeout(() => this.open(), Gate.longest);
    this.#closed = {
      opened,
      open: () => {
        clearTimeout(timer);
        resolve();
      },
    };
  }

  open(): void {
    const closed = this.#closed;
    this.#closed = undefined;
    closed?.open();
  }

  /** Resolves at once while the gate is open. */
  async pass(): Promise<void> {
    while (this.#closed) await this.#closed.opened;
  }
}
