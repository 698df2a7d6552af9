import { addBackButtonCommand, pressBack, removeBackButtonCommand } from "../../../runtime/backButton";
import { globalEvent } from "../../../runtime/globalEvent";
import { delegate, type EventTable } from "../../../runtime/mvc/gestures";
import { t } from "../../../runtime/text/translate";
import type { Kind } from "./kinds";

declare module "../../../runtime/globalEvent" {
  interface GlobalEvents {
    "dialog:closed": [];
  }
}

/** How long a closed dialog takes to fade. */
const fadeTime = 200;

/** Those on screen, the topmost last. */
let layers: Layer[] = [];
let count = 0;

/**
 * One showing of a dialog, in the browser's own modal layer: that keeps the focus inside, makes the page
 * beneath inert and gives the focus back. Timers and the back command belong to the showing and end with it.
 */
export class Layer {
  readonly element = document.createElement("dialog");
  readonly kind: Kind;
  /** What the back key does. Without it the key does nothing: it must not leave the screen beneath. */
  back: (() => void) | undefined;
  readonly #onEnd: () => void;
  readonly #timers = new Set<ReturnType<typeof setTimeout>>();
  #undelegate: (() => void) | undefined;

  constructor(kind: Kind, classes: string, onEnd: () => void) {
    this.kind = kind;
    this.#onEnd = onEnd;
    this.element.className = `popup ${kind.classes} ${classes}`;
    this.element.setAttribute("aria-modal", "true");
    if (kind.role) this.element.setAttribute("role", kind.role);
    this.element.addEventListener("keydown", (event) => {
      if (event.key !== "Escape") return;
      event.preventDefault();
      pressBack();
    });
  }

  get isOpen(): boolean {
    return layers.includes(this);
  }

  show(events: EventTable): void {
    this.#undelegate = delegate(this.element, events);
    document.body.append(this.element);
    // Unit tests run without a modal layer.
    this.element.showModal?.();
    // Nobody has chosen a button yet, so none gets the keyboard's ring.
    if (!this.element.querySelector("[autofocus]")) this.element.focus();
    // The focus went to a button that still stands below the edge, and the browser scrolled there.
    this.element.scrollTop = 0;
    this.describe();
    layers.push(this);
    settle();
    // The browser takes note of the hidden state, so that the change to the shown one is a movement.
    void getComputedStyle(this.element).opacity;
    this.element.classList.add("showing");
  }

  /** Tells screen readers what the dialog is about, and lets the keyboard scroll a text that does not fit. */
  describe(): void {
    const { element } = this;
    const title = element.querySelector("h1, h2, h3");
    const message = element.querySelector(".message");
    const pointTo = (attribute: string, target: Element | null) => {
      if (target) target.id ||= `dialogText${++count}`;
      if (target) element.setAttribute(attribute, target.id);
      else element.removeAttribute(attribute);
    };
    pointTo("aria-labelledby", title ?? message);
    pointTo("aria-describedby", title && message);
    if (!title && !message) element.setAttribute("aria-label", t(this.kind.label ?? "Please wait"));

    const body = element.querySelector<HTMLElement>(".body");
    if (body && body.scrollHeight > body.clientHeight) body.tabIndex = 0;
  }

  /** Does not happen once the showing has ended. */
  after(time: number, callback: () => void): void {
    const timer = setTimeout(() => {
      this.#timers.delete(timer);
      callback();
    }, time);
    this.#timers.add(timer);
  }

  end(): void {
    if (!this.isOpen) return;
    layers = layers.filter((layer) => layer !== this);
    for (const timer of this.#timers) clearTimeout(timer);
    this.#undelegate?.();
    this.element.close?.();
    this.#leave();
    settle();
    this.#onEnd();
    globalEvent.emit("dialog:closed");
  }

  /** What was seen fades; a spinner that was quicker than its own appearance is simply gone. */
  #leave(): void {
    const isSeen = Number(getComputedStyle(this.element).opacity) > 0;
    if (!isSeen) {
      this.element.remove();
      return;
    }
    this.element.inert = true;
    this.element.classList.remove("showing", "smartPopup", "realPopup", "modalPopup");
    this.element.classList.add("leaving");
    setTimeout(() => this.element.remove(), fadeTime);
  }
}

/** The back key and the page beneath follow the dialogs on screen. */
function settle(): void {
  layers = layers.filter(({ element }) => element.isConnected);
  const top = layers.at(-1);
  for (const key of ["openDialog", "SharedModal", "closeTimerSelector"]) removeBackButtonCommand(key);
  if (top) addBackButtonCommand(top.kind.backKey ?? "openDialog", top.back ?? (() => {}), () => top.isOpen);
  const isLocked = layers.some(({ kind }) => kind.locksScrolling);
  document.documentElement.classList.toggle("scrollLocked", isLocked);
}

export const isAnyOpen = (): boolean => layers.length > 0;

export const isAnyShown = (family: string): boolean =>
  [...document.querySelectorAll(`.${family}`)].some((element) => !element.closest("[hidden], .hidden"));

/** Takes every dialog of the family off the screen; none of their callbacks run. */
export function takeAway(family: string): void {
  for (const element of document.querySelectorAll(`.${family}`)) {
    const layer = layers.find((each) => each.element === element);
    if (layer) layer.end();
    else element.remove();
  }
}
