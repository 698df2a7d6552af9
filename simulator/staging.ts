/** What happens to the next answers of an action. */
export interface Staged {
  /** The answer comes this many milliseconds late. */
  delay?: number;
  /** The action is refused with this result; with "OK" the answer is `output`, whatever the truth. */
  result?: string;
  /** Error text beside the result */
  error?: string;
  /** The HTTP status with which the cloud refuses; 400 when it does not say */
  status?: number;
  output?: unknown;
  /** The connection breaks: before the request has taken effect, or after it with the answer lost. */
  cut?: "request" | "answer";
  /** No answer comes at all. */
  silent?: boolean;
  /** How many answers; one when it does not say */
  times?: number | "always";
}

/** Failures that wait for their action: a router's action path, or a cloud request such as "GET /a/path". */
export class Staging {
  readonly #waiting = new Map<string, Staged[]>();

  add(what: string, staged: Staged): void {
    this.#waiting.set(what, [...(this.#waiting.get(what) ?? []), { times: 1, ...staged }]);
  }

  take(what: string): Staged | undefined {
    const [next, ...later] = this.#waiting.get(what) ?? [];
    if (typeof next?.times === "number" && --next.times <= 0) this.#waiting.set(what, later);
    return next;
  }

  clear(): void {
    this.#waiting.clear();
  }
}
