import { device } from "../../../runtime/device";
import { delegate, type EventTable } from "../../../runtime/mvc/gestures";
import type { Field } from "./field";

/** The fields of each view, by their ids. */
const heard = new WeakMap<HTMLElement, Map<string, Field>>();

/**
 * From now on the field hears what happens to its elements in the view. One listener for each kind of event
 * serves them all. A field made anew takes the place of the one that had its id.
 */
export function hear(root: HTMLElement, field: Field): void {
  let fields = heard.get(root);
  if (!fields) {
    fields = new Map();
    heard.set(root, fields);
    delegate(root, eventTable(fields));
  }
  fields.set(field.id, field);
}

/** Fields of a view inside this one have ids of their own, and so are not taken for these. */
function eventTable(fields: ReadonlyMap<string, Field>): EventTable {
  const answer = (act: (field: Field, event: Event) => void) => (event: Event, element: HTMLElement) => {
    const field = fields.get(element.closest<HTMLElement>(".field")?.dataset["field"] ?? "");
    if (field) act(field, event);
  };
  /** From the input to the buttons beside it the person stays in the field. */
  const crossing = (name: "focus" | "blur") => (event: Event, element: HTMLElement) => {
    const { relatedTarget } = event as FocusEvent;
    if (!element.contains(relatedTarget as Node | null)) answer((field) => field.emit(name))(event, element);
  };
  const take = (field: Field, event: Event) => {
    const { value, selectionStart } = event.target as HTMLInputElement;
    field.type(value, selectionStart ?? value.length, {
      isPastedPassword: isPastedPassword(event as InputEvent),
      isComposing: isConverting(event as InputEvent),
    });
  };
  return {
    "input .field": answer(take),
    "compositionend .field": answer(take),
    "change .field": answer((field, event) => {
      // Some password managers tell of nothing else.
      if ((event.target as HTMLInputElement).value !== field.text) take(field, event);
      field.emit("change");
    }),
    "focus .field.edit": crossing("focus"),
    "blur .field.edit": crossing("blur"),
    "keydown .field input": answer((field, event) => {
      if ((event as KeyboardEvent).key === "Enter") field.emit("enter");
    }),
    "tap .field .open": answer((field) => field.emit("open")),
    "tap .field label": answer((field, event) => field.emit("close", event)),
    "tap .field .optional-link": answer((field, event) => field.emit("link", event)),
    "tap .field .reveal": answer((field) => field.set({ isRevealed: !field.state.isRevealed })),
    // The input keeps the focus, and with it the keyboard.
    "mousedown .field .reveal": (event) => event.preventDefault(),
    "copy .field .guarded": (event) => event.preventDefault(),
    "cut .field .guarded": (event) => event.preventDefault(),
  };
}

/** Android's keyboards compose every word, also one whose letters stay as they are. */
const isConverting = ({ isComposing, data }: InputEvent): boolean =>
  isComposing && (device.os !== "android" || /\p{Lo}/u.test(data ?? ""));

/** A keyboard's own clipboard inserts its text as if it were typed, but in one piece. */
function isPastedPassword({ target, inputType, data }: InputEvent): boolean {
  const input = target as HTMLInputElement;
  const isPiece = inputType === "insertText" && data !== null && data.length > 1 && input.type === "password";
  return input.matches(".password") && (inputType === "insertFromPaste" || isPiece);
}
