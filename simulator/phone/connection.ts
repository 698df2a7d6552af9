import type { Clock } from "../clock";

/** The far end of a request: the cloud, or a router on the phone's own Wi-Fi */
export type FarEnd = "router" | "cloud";

/** Milliseconds that an answer takes on a poor connection, at the least and at the most */
const slowest = [1000, 7000] as const;

const good = { isSlow: false, loses: 0 };

/** How well requests travel between the phone and one far end. A lost one gets no answer, nor any word of its loss. */
export class Connection {
  readonly #clock: Clock;
  #quality = good;
  #goneUntil = 0;
  #random = 0;

  constructor(clock: Clock) {
    this.#clock = clock;
  }

  /** `loses`: the share of requests; the same `seed` loses the same ones. `gone`: milliseconds in which all are lost */
  become({ isSlow = false, loses = 0, seed = 1, gone = 0 }): void {
    this.#quality = { isSlow, loses };
    this.#goneUntil = this.#clock.now() + gone;
    this.#random = seed;
  }

  async carry<Answer>(send: () => Promise<Answer>): Promise<Answer> {
    const { isSlow, loses } = this.#quality;
    if (this.#clock.now() < this.#goneUntil || (loses > 0 && this.#next() < loses))
      return new Promise(() => {});
    const [least, most] = slowest;
    if (isSlow) await this.#clock.sleep(least + this.#next() * (most - least));
    return send();
  }

  /** From 0 up to 1 */
  #next(): number {
    return Math.abs(Math.sin(++this.#random * 12.9898) * 43_758.5453) % 1;
  }
}
