import { globalEvent } from "../../../runtime/globalEvent";
import { delegate } from "../../../runtime/mvc/gestures";
import type { FormView } from "./formView";

export interface Editor {
  save(): unknown;
  cancel(): unknown;
  /** The back key, where it does not simply cancel */
  leave?(): unknown;
}

/**
 * The Cancel and Save of a screen's header, while there is something to save. The back key then cancels.
 * A screen without a Save has no such bar.
 */
export class EditingBar {
  readonly #view: FormView;
  readonly #editor: Editor;
  /** What the page drew last: when it is drawn afresh, its header is at rest again. */
  #drawn: HTMLElement | undefined;
  #unhear: (() => void) | undefined;

  constructor(view: FormView, editor: Editor) {
    this.#view = view;
    this.#editor = editor;
  }

  get isVisible(): boolean {
    return this.#drawn !== undefined && this.#view.el.contains(this.#drawn);
  }

  /** True when the bar was not visible before. */
  show(): boolean {
    const drawn = this.#view.$(".save")?.closest<HTMLElement>(".inner");
    if (this.isVisible || !drawn) return false;
    this.#drawn = drawn;
    const editor = this.#editor;
    this.#unhear = delegate(drawn, {
      "tap .save": () => editor.save(),
      "tap .cancel": () => editor.cancel(),
    });
    const leave = () => void (editor.leave ? editor.leave() : editor.cancel());
    this.#view.addBackButtonCommand("cancel", leave, () => this.isVisible);
    this.#drawHeader();
    return true;
  }

  /** True when the bar was visible before. */
  hide(): boolean {
    if (!this.isVisible) return false;
    this.#drawn = undefined;
    this.#unhear?.();
    this.#view.removeBackButtonCommand("cancel");
    this.#drawHeader();
    return true;
  }

  /** In a task of its own, so that the first typed letter does not wait for the whole page. */
  #drawHeader(): void {
    setTimeout(() => this.#view.showHeaderButtons?.(this.isVisible));
  }
}

/** Automatic refreshes wait until the editing has ended. */
export function announceEditing(view: FormView, isEditing: boolean): void {
  globalEvent.emit(isEditing ? "editing" : "editing:stop");
  view.sandbox.mintReport?.leaveBreadcrumb(isEditing ? "Start editing" : "Stop editing");
}
