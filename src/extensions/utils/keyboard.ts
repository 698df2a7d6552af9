import { followKeyboard, type KeyboardEvent as KeyboardChange, keyboardPlugin } from "../../plugins/keyboard";
import type { Application } from "../../runtime/application";
import { device } from "../../runtime/device";
import { globalEvent } from "../../runtime/globalEvent";
import { getActiveView, type Page } from "../../runtime/screens";
import { addUtilities } from "./utilities";

declare module "./utilities" {
  interface Utilities {
    keyboard: Keyboard;
    blurActiveInput: typeof blurActiveInput;
  }
}

declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    keyboardshow: [event: KeyboardChange];
    keyboardhide: [];
  }
}

/** Time to go from one field to the next without the keyboard closing and opening again. */
const hideDelay = 1000;
/** An Enter this soon on a new page was meant for the one before. */
const enterDelay = 1000;

/** Keeps pages and the soft keyboard out of each other's way. */
class Keyboard {
  /** The keyboard's height in pixels, on a page that makes room for it */
  keyboardSize: number | undefined;
  #isUp = false;
  /** The window's height without a keyboard */
  #fullHeight = innerHeight;
  #width = innerWidth;
  #pendingHide: ReturnType<typeof setTimeout> | undefined;
  #pageSince = Number.NEGATIVE_INFINITY;

  /** Hears everything once, at the document. */
  listen(): void {
    followKeyboard((event) => (event.height > 0 ? this.#onShow(event) : this.#onHide()));
    // A field has the focus before its keyboard comes.
    document.addEventListener("focusin", () => {
      if (!this.#isUp) this.#fullHeight = innerHeight;
    });
    addEventListener("resize", () => {
      // A phone that was turned is as high as it was wide.
      if (innerWidth !== this.#width) this.#fullHeight = this.#width;
      this.#width = innerWidth;
      this.#fullHeight = Math.max(this.#fullHeight, innerHeight);
      this.#makeRoom();
    });
    globalEvent.on("pageChange", () => {
      this.#pageSince = Date.now();
    });
    document.addEventListener("keydown", (event) => this.#onKey(event));
    // Pages save by their buttons. A form that submits itself would reload the app.
    document.addEventListener("submit", (event) => event.preventDefault());
  }

  isVisible(): boolean {
    return this.#isUp;
  }

  show(): void {
    this.stop();
    void keyboardPlugin.show();
  }

  /** Hides the keyboard unless a field asks it to stay within a second. */
  hide(): void {
    this.stop();
    if (this.#isUp) this.start();
  }

  forceHide(): void {
    this.stop();
    if (this.#isUp) this.start(true);
  }

  start(isForced = false): void {
    this.stop();
    this.#pendingHide = setTimeout(() => void keyboardPlugin.hide(), isForced ? 0 : hideDelay);
  }

  /** The keyboard stays. */
  stop(): void {
    clearTimeout(this.#pendingHide);
  }

  hideAccessoryBar(isHidden = true): void {
    void keyboardPlugin.hideAccessoryBar(isHidden);
  }

  /** The web view no longer scrolls by itself when the keyboard opens. */
  disableScroll(): void {
    void keyboardPlugin.disableScroll(true);
  }

  /** Scrolls until the whole field stands above the lower edge of its container. */
  scrollIntoView(field: HTMLElement | null, container = field && scrollerOf(field)): void {
    if (!field || !container) return;
    const hidden = field.getBoundingClientRect().bottom + margin - container.getBoundingClientRect().bottom;
    if (hidden > margin) glide(container, hidden, () => redrawCaret(field));
  }

  #onShow(event: KeyboardChange): void {
    this.#isUp = true;
    const page = getActiveView()?.view;
    if (page && !keepsSize(page)) {
      this.keyboardSize = event.height;
      this.#makeRoom();
      this.scrollIntoView(activeField());
    }
    globalEvent.emit("keyboardshow", event);
  }

  #onHide(): void {
    this.#isUp = false;
    this.keyboardSize = undefined;
    this.#makeRoom();
    globalEvent.emit("keyboardhide");
  }

  /** Most Android phones make the window lower for the keyboard, before or after they tell of it. */
  #makeRoom(): void {
    const page = getActiveView()?.view;
    const height = page && isHeldByHost(page) ? 0 : (this.keyboardSize ?? 0);
    const covered = height - (this.#fullHeight - innerHeight);
    document.documentElement.style.setProperty("--keyboard", covered > 0 ? `${covered}px` : null);
  }

  #onKey(event: KeyboardEvent): void {
    const page = getActiveView()?.view;
    const { target } = event;
    if (event.key !== "Enter" || event.isComposing || !(target instanceof HTMLInputElement)) return;
    if (!page?.el.contains(target)) return;
    const button =
      page.el.querySelector<HTMLElement>(".save") ?? page.el.querySelector<HTMLElement>(".btnSubmit");
    if (!button) return;
    event.preventDefault();
    if (event.repeat || Date.now() - this.#pageSince < enterDelay) return;
    if (page.onEnterKey) page.onEnterKey();
    else button.click();
  }
}

function keepsSize({ keyboardOpts }: Page): boolean {
  const choice = keyboardOpts?.dontResizeView;
  return typeof choice === "function" ? choice() : choice === true;
}

/** An iPhone moves setup pages up by itself, but for those that ask to be resized. */
const isHeldByHost = ({ el }: Page) =>
  device.os === "ios" && el.querySelector("section.nodeContent:not(.keepKeyboardHeight)") !== null;

function activeField(): HTMLElement | null {
  const { activeElement } = document;
  const isField = activeElement instanceof HTMLInputElement || activeElement instanceof HTMLTextAreaElement;
  return isField ? activeElement : null;
}

/** Takes the focus from the field that has it, which closes the keyboard. */
export const blurActiveInput = (): void => activeField()?.blur();

function scrollerOf(field: HTMLElement): HTMLElement | null {
  let element = field.parentElement;
  while (element && !/auto|scroll/.test(getComputedStyle(element).overflowY)) element = element.parentElement;
  return element;
}

/** Room below a field that was scrolled into view. */
const margin = 16;
const steps = 20;

/** Slow at both ends, over twenty frames. */
function glide(container: HTMLElement, distance: number, onEnd: () => void): void {
  const from = container.scrollTop;
  const move = (step: number) => {
    const u = (2 * step) / steps;
    container.scrollTop = from + (distance / 2) * (u < 1 ? u ** 3 : (u - 2) ** 3 + 2);
    if (step < steps) requestAnimationFrame(() => move(step + 1));
    else onEnd();
  };
  move(0);
}

/** An iPhone leaves the caret where the field was. */
function redrawCaret(field: HTMLElement): void {
  if (device.os !== "ios") return;
  field.style.display = "none";
  field.getBoundingClientRect();
  field.style.display = "";
}

export const keyboard = {
  initialize(app: Application): void {
    const manager = new Keyboard();
    manager.listen();
    addUtilities(app, { keyboard: manager, blurActiveInput });
  },
};
