/** How many saves had ended when a read was sent; NaN while one was under way */
export type ReadStamp = number;

/** Tells whether the answer to a read is still current. One that overlapped a save may be older than the save. */
export class SaveHistory {
  #saves = 0;
  #underWay = 0;

  /** Call when a read is sent. */
  stampRead(): ReadStamp {
    return this.#underWay > 0 ? Number.NaN : this.#saves;
  }

  /** No save began or ended since the read was sent. */
  isCurrent(stamp: ReadStamp): boolean {
    return stamp === this.stampRead();
  }

  async during<T>(save: () => Promise<T>): Promise<T> {
    this.#underWay++;
    try {
      return await save();
    } finally {
      this.#underWay--;
      this.#saves++;
    }
  }
}
