import { nothing, type RootPart, render } from "lit-html";
import { addBackButtonCommand, removeBackButtonCommand } from "../backButton";
import type { Emitter } from "../emitter";
import type { Sandbox } from "../sandbox";
import { delegate, type EventTable } from "./gestures";

export interface ViewOptions {
  sandbox: Sandbox;
  /** Where the view's element is put. */
  parentElement?: HTMLElement | undefined;
}

let views = 0;

/**
 * A piece of the screen. It owns its outer element; its template is drawn into one inner element, which
 * `render` replaces and `update` brings up to date.
 */
export class View<Options extends object = object> {
  readonly cid = `view${++views}`;
  readonly el: HTMLElement = document.createElement("div");
  sandbox!: Sandbox;
  options!: Options & ViewOptions;
  /** `"tap .save": () => this.save()` */
  events: EventTable = {};

  #inner: HTMLElement | undefined;
  #drawn: RootPart | undefined;
  #undelegate: (() => void) | undefined;
  #subscriptions: (() => void)[] = [];
  #updateWaits = false;

  protected constructor() {}

  initialize(options: Options & ViewOptions): void {
    this.options = options;
    this.sandbox = options.sandbox;
    this.render();
    options.parentElement?.append(this.el);
  }

  template(): unknown {
    return nothing;
  }

  /** Draws the view afresh: scroll positions, focus and typed text are gone. */
  render(): void {
    const inner = document.createElement("div");
    inner.className = "inner";
    const drawn = render(this.template(), inner);
    if (this.#inner) this.#inner.replaceWith(inner);
    else this.el.append(inner);
    this.follow(false);
    this.#inner = inner;
    this.#drawn = drawn;
    this.delegateEvents();
  }

  /** Schedules a redraw; several calls in one task cause only one. */
  update(): void {
    if (this.#updateWaits) return;
    this.#updateWaits = true;
    queueMicrotask(() => {
      if (this.#updateWaits) this.updateNow();
    });
  }

  updateNow(): void {
    this.#updateWaits = false;
    if (this.#inner) render(this.template(), this.#inner);
  }

  /** Connects or disconnects the template's directives, so that they track their models only while on screen. */
  follow(isOnScreen: boolean): void {
    this.#drawn?.setConnected(isOnScreen);
  }

  delegateEvents(): void {
    this.#undelegate?.();
    this.#undelegate = delegate(this.el, this.events);
  }

  $<E extends HTMLElement = HTMLElement>(selector: string): E | null {
    return this.el.querySelector<E>(selector);
  }

  $$<E extends HTMLElement = HTMLElement>(selector: string): E[] {
    return [...this.el.querySelectorAll<E>(selector)];
  }

  /** A subscription that ends with `stopListening`. */
  listenTo<Events, Name extends keyof Events>(
    emitter: Emitter<Events>,
    name: Name,
    listener: (...args: Extract<Events[Name], unknown[]>) => unknown,
  ): void {
    this.#subscriptions.push(emitter.on(name, listener, this));
  }

  stopListening(): void {
    for (const unsubscribe of this.#subscriptions.splice(0)) unsubscribe();
  }

  remove(): void {
    this.#updateWaits = false;
    this.follow(false);
    this.stopListening();
    this.#undelegate?.();
    this.el.remove();
  }

  /**
   * The key is prefixed with the widget's name and the view's id, so that commands of different views never clash.
   */
  addBackButtonCommand(key: string, callback?: () => void, isShown?: () => boolean): void {
    addBackButtonCommand(this.#backKey(key), callback, isShown);
  }

  /** Without a key it removes all commands of this view. */
  removeBackButtonCommand(key = ""): void {
    removeBackButtonCommand(this.#backKey(key));
  }

  #backKey(key: string): string {
    return `${this.sandbox.name}-${this.cid}-${key}`;
  }
}
