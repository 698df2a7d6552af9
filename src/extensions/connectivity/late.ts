import { reportFailure } from "../../runtime/failures";

/**
 * Something that loads with its first use. Once it is there it acts at once, so that the order of calls holds also for
 * a caller who does not wait.
 */
export class Late<Part> {
  readonly #load: () => Promise<Part>;
  #loading: Promise<Part> | undefined;
  part: Part | undefined;

  constructor(load: () => Promise<Part>) {
    this.#load = load;
  }

  async ask<Answer>(act: (part: Part) => Answer): Promise<Awaited<Answer>> {
    this.#loading ??= this.#load();
    this.part ??= await this.#loading;
    return await act(this.part);
  }

  /** For what nobody waits for */
  tell(act: (part: Part) => unknown): void {
    this.ask(act).catch((error) => reportFailure("connectivity could not do as it was told", error));
  }

  /** For what is nothing to somebody who was never used */
  remind(act: (part: Part) => unknown): void {
    if (this.#loading) this.tell(act);
  }
}
