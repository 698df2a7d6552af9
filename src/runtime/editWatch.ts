import { globalEvent } from "./globalEvent";

declare module "./globalEvent" {
  interface GlobalEvents {
    /** A form or list is being edited. */
    editing: [];
    "editing:stop": [];
  }
}

/** Edits that are older count as abandoned. */
const editingLife = 7_200_000;

/** Tracks whether the user has begun something on the screen that a refresh or a navigation would lose. */
export class EditWatch {
  #editingSince: number | undefined;
  /** When a text was last typed on the screen: not every form says that it is being edited. */
  #typedAt: number | undefined;

  listen(): void {
    globalEvent.on("editing", () => {
      this.#editingSince = Date.now();
    });
    globalEvent.on("editing:stop", () => {
      this.#editingSince = undefined;
      this.#typedAt = undefined;
    });
    document.addEventListener("input", ({ target }) => {
      if ((target as HTMLInputElement).type !== "checkbox") this.#typedAt = Date.now();
    });
    globalEvent.on("pageChange", () => {
      this.#typedAt = undefined;
    });
  }

  /** A form or list has said that it is being edited. */
  get isEditing(): boolean {
    return this.#editingSince !== undefined;
  }

  hasUnsavedEdits(at = Date.now()): boolean {
    return [this.#editingSince, this.#typedAt].some(
      (since) => since !== undefined && at - since < editingLife,
    );
  }
}
