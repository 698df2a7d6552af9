import { html, render } from "lit-html";
import type { EventTable } from "../../../runtime/mvc/gestures";
import type { Kind } from "./kinds";
import { isAnyShown, Layer, takeAway } from "./layer";
import { type AreaOptions, type Areas, card, drawAreas } from "./template";

export interface DialogOptions extends AreaOptions {
  /** `pageDialog` covers the whole screen. */
  type?: string;
  confirmCallback?(event: Event): void;
  /** For a cancel button, the back key and the auto-close time. */
  cancelCallback?(): void;
  /** The back key closes the dialog without the cancel callback. */
  onlyClose?: boolean;
  /** Milliseconds */
  autoClose?: number;
  /** Runs after an auto-close, and after a sharing. */
  hideWebview?(): void;
  /** Taps on further elements of the dialog. */
  customEvents?: readonly { el: string; cb(event: Event): void }[];
  /** Added to the log line. */
  label?: string;
  /** Lays the areas out, or draws something else altogether. */
  baseTemplate?(areas: Areas, values: Record<string, unknown>): unknown;
  /** Values for `baseTemplate`. */
  templateOpts?: Record<string, unknown>;
  /** Once the dialog is drawn and before it is seen. */
  render?(element: HTMLElement): void;
}

/**
 * The base of every dialog. Elements of the classes `cancel` and `confirm` anywhere in it answer it.
 * An object can be opened again after it closed; its options stay with it.
 */
export abstract class Dialog<Options extends DialogOptions = DialogOptions> {
  protected abstract readonly kind: Kind;
  protected readonly options: Options;
  protected layer: Layer | undefined;
  #answer: ((isConfirmed: boolean) => void) | undefined;

  constructor(options?: Options) {
    this.options = { ...options } as Options;
  }

  get isOpen(): boolean {
    return this.layer?.isOpen ?? false;
  }

  /** The dialog's element while it is open. */
  get $template(): HTMLElement | undefined {
    return this.layer?.element;
  }

  open(options?: Partial<Options>): this {
    const { family, logName = "Alert dialog" } = this.kind;
    const type = options?.type ?? this.options.type ?? this.kind.type;
    if (family) {
      if ((type === "wait" || type === "share") && isAnyShown(family)) return this;
      if (type !== "wait") takeAway(family);
    }
    this.layer?.end();
    Object.assign(this.options, options);

    const { classes = {}, label } = this.options;
    const ownClasses = [classes.main, ...(type === "pageDialog" ? [type, classes.popupType] : [])];
    const layer = new Layer(this.kind, ownClasses.join(" "), () => {
      this.#answer?.(false);
      this.afterEnd();
    });
    this.layer = layer;
    this.draw();
    this.options.render?.(layer.element);
    layer.back = this.back(layer.element);
    layer.show(this.events());
    const title = layer.element.querySelector("h2")?.textContent ?? "";
    console.info(`Opening ${type} dialog. ${logName} title: "${title}". ${label ? ` Label : ${label}` : ""}`);
    this.afterOpen();
    return this;
  }

  /** Opens the dialog and answers the choice: true for the confirm button, false for every other end. */
  ask(options?: Partial<Options>): Promise<boolean> {
    this.open(options);
    return new Promise((resolve) => {
      if (this.isOpen) this.#answer = resolve;
      else resolve(false);
    });
  }

  updateOptions(options: Partial<Options>): void {
    Object.assign(this.options, options);
    this.draw();
    this.layer?.describe();
  }

  /** Closes the dialog. One that another dialog has replaced is closed already: its callback stays silent. */
  clear(isCancelling = false): void {
    const layer = this.layer;
    this.layer = undefined;
    if (!layer?.isOpen) return;
    if (!this.kind.cancelsFirst) layer.end();
    try {
      if (isCancelling) this.options.cancelCallback?.();
    } finally {
      layer.end();
    }
  }

  cancel(): void {
    this.clear(true);
  }

  confirm(event: Event): void {
    this.#answer?.(true);
    if (!this.kind.confirmsFirst) this.clear();
    try {
      this.answered(event);
    } finally {
      if (this.kind.confirmsFirst) this.clear();
    }
  }

  protected answered(event: Event): void {
    this.options.confirmCallback?.(event);
  }

  protected afterOpen(): void {
    const { autoClose, hideWebview } = this.options;
    if (autoClose) this.closeTimeout(autoClose, hideWebview);
  }

  /** However the showing ended, also when another dialog took its place. */
  protected afterEnd(): void {}

  /** Closes this showing, as cancelled, unless it has ended before. */
  protected closeTimeout(time: number, callback?: () => void): void {
    this.layer?.after(time, () => {
      this.cancel();
      callback?.();
    });
  }

  protected events(): EventTable {
    const { customEvents = [] } = this.options;
    return {
      ...Object.fromEntries(customEvents.map(({ el, cb }) => [`tap ${el}`, cb])),
      "tap .cancel": () => this.cancel(),
      "tap .confirm": (event) => this.confirm(event),
    };
  }

  /** The back key answers only a dialog that can be cancelled. */
  protected back(element: HTMLElement): (() => void) | undefined {
    if (!element.querySelector(".cancel")) return undefined;
    return () => this.clear(!this.options.onlyClose);
  }

  protected areas(): Areas {
    return drawAreas(this.options);
  }

  /** What stands in the dialog's card. */
  protected template(areas: Areas): unknown {
    return card(areas);
  }

  protected draw(): void {
    if (!this.layer) return;
    const { baseTemplate, templateOpts = {} } = this.options;
    const areas = this.areas();
    const inside = baseTemplate ? baseTemplate(areas, templateOpts) : this.template(areas);
    render(html`<div class="notification">${inside}</div>`, this.layer.element);
  }
}
