/** Tells whether the answer to a read may be older than a save. Such an answer is out of date. */
export class SaveHistory {
  #saves = 0;
  #underWay = 0;

  /** To be noted when a read is sent. */
  question(): number {
    return this.#underWay > 0 ? Number.NaN : this.#saves;
  }

  /** No save began or ended since the question was sent. */
  isCurrent(question: number): boolean {
    return question === this.question();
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
