/** Random choices that repeat with their seed. */
export class Dice {
  #state: number;

  constructor(seed: number) {
    // Multiplying by an odd number modulo 2 ** 32 gives different 32-bit seeds different states.
    this.#state = Math.imul(seed, 0x9e3779b1);
  }

  /** From 0 up to 1, by mulberry32 */
  next(): number {
    this.#state = (this.#state + 0x6d2b79f5) | 0;
    let bits = Math.imul(this.#state ^ (this.#state >>> 15), this.#state | 1);
    bits ^= bits + Math.imul(bits ^ (bits >>> 7), bits | 61);
    // The shift by 0 makes the bits unsigned; otherwise half of the results would be negative.
    return ((bits ^ (bits >>> 14)) >>> 0) / 2 ** 32;
  }

  chance(probability: number): boolean {
    return this.next() < probability;
  }

  /**
   * With weights 70 and 30, a draw of 0.8 gives 80, which falls to 10 and then to -20, so the
   * second item wins. If no weight brings the rest below 0, index -1 takes the last item.
   */
  pick<Item>(items: readonly Item[], weightOf: (item: Item) => number = () => 1): Item {
    const weights = items.map(weightOf);
    let rest = this.next() * weights.reduce((sum, weight) => sum + weight, 0);
    const index = weights.findIndex((weight) => {
      rest -= weight;
      return rest < 0;
    });
    return items.at(index) as Item;
  }
}
