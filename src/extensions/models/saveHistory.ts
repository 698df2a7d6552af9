/** What was so when a read was sent */
export interface ReadStamp {
  /** How many saves had ended; no number while one was under way */
  saves: number;
  isEdited: boolean;
}

/** Tells whether the answer to a read is still welcome. One from before a save or an edit is out of date. */
export class SaveHistory {
  readonly #isEdited: () => boolean;
  #saves = 0;
  #underWay = 0;

  /** `isEdited`: somebody has changed what the last answer brought. */
  constructor(isEdited: () => boolean) {
    this.#isEdited = isEdited;
  }

  /** To be noted when a read is sent. */
  stampRead(): ReadStamp {
    return { saves: this.#underWay > 0 ? Number.NaN : this.#saves, isEdited: this.#isEdited() };
  }

  /** No save began or ended since the read was sent, and nobody has begun to type. */
  isCurrent({ saves, isEdited }: ReadStamp): boolean {
    const now = this.stampRead();
    return saves === now.saves && (isEdited || !now.isEdited);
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
