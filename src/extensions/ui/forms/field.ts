import { Emitter } from "../../../runtime/emitter";
import type { Resident } from "./place";

/** What a field needs of its model. */
export interface FieldModel {
  getAt(path: string): unknown;
  setAt(path: string, value: unknown): unknown;
  on(name: string, listener: () => void): () => void;
}

/** What happens to a field's input. */
export interface FieldEvents {
  /** The person typed, pasted or dictated, and the model holds the new text. */
  input: [];
  /** The text is settled: the input was left or Enter pressed after a change. */
  change: [];
  focus: [];
  blur: [];
  enter: [];
  /** Taps: on the value that is to be edited, on the label of an input, on what stands beside the value. */
  open: [];
  close: [event: Event];
  link: [event: Event];
  /** The screen was left. */
  away: [];
}

interface FieldState {
  /** The input stands open in place of the value. */
  isEditing: boolean;
  error: string;
  isInvalid: boolean;
  /** The requirements of a password, in place of the field's message. */
  requirements: unknown;
  isRevealed: boolean;
  /** A tap on the value does nothing. */
  isLocked: boolean;
}

/**
 * One attribute on one screen. Its state is what the template draws, and a change draws this field alone,
 * so typing costs the same in a form of any length.
 */
export class Field extends Emitter<FieldEvents> implements Resident {
  readonly id: string;
  readonly key: string;
  readonly model: FieldModel;
  /** What the field takes of the text before the caret, which ends with the letters typed last. */
  accept = (before: string, _after: string): string => before;
  state: Readonly<FieldState> = {
    isEditing: false,
    error: "",
    isInvalid: false,
    requirements: undefined,
    isRevealed: false,
    isLocked: false,
  };

  /** The text before the person typed, until the field is left */
  #before: string | undefined;
  readonly #template: (field: Field) => unknown;
  #redraw: (() => void) | undefined;
  readonly #waiting = new Map<string, ReturnType<typeof setTimeout>>();

  constructor(id: string, key: string, model: FieldModel, template: (field: Field) => unknown) {
    super();
    this.id = id;
    this.key = key;
    this.model = model;
    this.#template = template;
  }

  get text(): string {
    return String(this.model.getAt(this.key) ?? "");
  }

  get element(): HTMLInputElement | HTMLTextAreaElement | null {
    return document.getElementById(this.id) as HTMLInputElement | null;
  }

  template(): unknown {
    return this.#template(this);
  }

  set(changes: Partial<FieldState>): void {
    const before = this.state;
    this.state = { ...before, ...changes };
    const names = Object.keys(changes) as (keyof FieldState)[];
    if (names.some((name) => this.state[name] !== before[name])) this.#redraw?.();
  }

  /**
   * A pasted password loses the spaces that were copied with it. What the keyboard still composes stays as it is: the
   * finished word may be shorter.
   */
  type(text: string, caret = text.length, { isPastedPassword = false, isComposing = false } = {}): void {
    this.#before ??= this.text;
    const after = text.slice(caret);
    const typed = text.slice(0, caret);
    const before = isComposing ? typed : this.accept(isPastedPassword ? typed.trim() : typed, after);
    this.model.setAt(this.key, before + after);
    if (before + after !== text) {
      // The model may have held that very text before, and then says nothing.
      this.#redraw?.();
      this.element?.setSelectionRange(before.length, before.length);
    }
    this.emit("input");
  }

  /** Drops the spaces around what was typed, which nobody sees. A text that was there before stays as it is. */
  trim(): void {
    const { text } = this;
    if (text !== (this.#before ?? text)) this.model.setAt(this.key, text.trim());
    this.#before = undefined;
  }

  /** Runs the task later, in place of an earlier one of that name. */
  wait(name: string, time: number, task: () => void): void {
    this.stop(name);
    this.#waiting.set(name, setTimeout(task, time));
  }

  stop(name: string): void {
    clearTimeout(this.#waiting.get(name));
  }

  /** Nothing waits any more. */
  end(): void {
    for (const name of this.#waiting.keys()) this.stop(name);
  }

  follow(redraw: () => void): () => void {
    this.#redraw = redraw;
    const unfollow = this.model.on(`change:${this.key}`, redraw);
    return () => {
      unfollow();
      // Drawn afresh, the field stands in its new place already.
      if (this.#redraw !== redraw) return;
      this.#redraw = undefined;
      this.end();
      this.emit("away");
    };
  }
}
