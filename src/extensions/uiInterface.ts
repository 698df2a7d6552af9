import { html } from "lit-html";
import type { Application } from "../runtime/application";
import { globalEvent } from "../runtime/globalEvent";
import type { Sandbox } from "../runtime/sandbox";
import { getActiveView } from "../runtime/screens";
import type { Content } from "./ui/dialogs/template";
import { WaitDialog, type WaitOptions } from "./ui/dialogs/waitDialog";

declare module "../runtime/sandbox" {
  interface Sandbox {
    uiInterface: UiInterface;
  }
}

/** Translated. `subtext` is a smaller second line of the title. */
interface SpinnerTexts extends Pick<WaitOptions, "title" | "message" | "classes" | "label"> {
  subtext?: string;
}

/** What a piece of work can do with its own spinner */
export interface Spinner {
  /** Replaces the given texts and keeps the others. */
  update(texts: string | SpinnerTexts): void;
  /** Ends with a check mark, which stays for `autoClose` milliseconds or until one of its buttons is tapped. */
  finish(title: Content, options: WaitOptions): void;
}

/** One caller's wish for the spinner */
type Request = SpinnerTexts & WaitOptions;

const whiteTheme = "SetUpSpinner";

/**
 * The app's one spinner: a wait dialog over the whole screen. It is up while anybody requests it, with the oldest
 * title. Use `during`. `showSpinner` and `hideSpinner` share a single request that every navigation ends: they
 * are for signing in and out, which end by opening a screen and must not cover the offline screens on the way.
 */
class UiInterface {
  readonly #requests = new Set<Request>();
  /** From `showSpinner` until it is hidden, also when a dialog kept it from showing. */
  #unowned: Request | undefined;
  #dialog: WaitDialog | undefined;
  readonly #blockers = new Set<object>();
  #sandbox: Sandbox | undefined;

  initialize(app: Application): void {
    this.#sandbox = app.sandbox;
    app.sandbox.uiInterface = this;
    globalEvent.on("connectivity:error", this.#draw, this);
    globalEvent.on("connectivity:clear", this.#drawSoon, this);
    globalEvent.on("dialog:closed", this.#drawSoon, this);
  }

  /**
   * Shows the spinner until `work` has ended, and resolves or rejects as the work does. Nobody else can end this
   * spinner, and its end leaves the others' up. It makes way for dialogs and offline overlays, and returns after them.
   */
  async during<Result>(
    texts: string | SpinnerTexts,
    work: (spinner: Spinner) => Promise<Result>,
  ): Promise<Result> {
    const request: Request = { ...asTexts(texts) };
    if (!this.#isBlocked) this.#add(request);
    try {
      return await work({
        update: (changes) => {
          Object.assign(request, asTexts(changes));
          this.#draw();
        },
        finish: (title, options) => this.#finish(request, title, options),
      });
    } finally {
      this.#remove(request);
    }
  }

  /** Does nothing until an earlier `showSpinner` has been hidden. */
  showSpinner(title: Content = "", options: WaitOptions = {}): this {
    if (this.#unowned || this.#isBlocked || this.#isOverlayShown) return this;
    const request: Request = { title, ...options };
    this.#add(request);
    this.#unowned = request;
    return this;
  }

  /** `hideSpinner` and `showSpinner` without a gap, in which the screen behind would flash up. */
  replaceSpinner(title: Content, options?: WaitOptions): void {
    const before = this.#unowned;
    this.#unowned = undefined;
    this.showSpinner(title, options);
    if (before) this.#remove(before);
  }

  hideSpinner(): void {
    const request = this.#unowned;
    this.#unowned = undefined;
    if (request) this.#remove(request);
  }

  /** No new spinner opens until every owner has lifted its block. */
  blockSpinner(owner: object): void {
    this.#blockers.add(owner);
  }

  unblockSpinner(owner: object): void {
    this.#blockers.delete(owner);
  }

  /** What the spinner says while it is up */
  get texts(): SpinnerTexts | undefined {
    const requests = this.#isOverlayShown ? [] : [...this.#requests];
    return requests.find(({ title }) => title) ?? requests[0];
  }

  get #isBlocked(): boolean {
    return this.#blockers.size > 0;
  }

  get #isOverlayShown(): boolean {
    return this.#sandbox?.connectivity?.inErrorState ?? false;
  }

  #add(request: Request): void {
    this.#requests.add(request);
    this.#draw();
  }

  #remove(request: Request): void {
    if (this.#requests.delete(request)) this.#draw();
  }

  #finish(request: Request, title: Content, options: WaitOptions): void {
    if (!this.#requests.delete(request)) return;
    this.#dialog?.finish({ ...(title ? { title } : {}), ...options });
    this.#dialog = undefined;
  }

  /** After a timeout: work that only waited for the dialog's answer has ended by then. */
  #drawSoon(): void {
    if (this.#requests.size > 0) setTimeout(() => this.#draw());
  }

  #draw(): void {
    // A request without an owner does not return after a dialog: nobody may be left to hide it.
    if (this.#unowned && this.#dialog?.isOpen === false) this.#requests.delete(this.#unowned);
    const request = this.texts;
    const dialog = this.#dialog;
    if (!request) {
      this.#dialog = undefined;
      dialog?.clear();
      return;
    }
    const { title = "", subtext, message = "" } = request;
    const texts: WaitOptions = {
      title: subtext ? html`${title}<p class="subtext">${subtext}</p>` : title,
      message,
    };
    if (dialog?.isOpen) dialog.updateOptions(texts);
    else {
      const classes = { ...request.classes, ...(isOnWhiteScreen() && { main: whiteTheme }) };
      this.#dialog = new WaitDialog({ ...request, ...texts, classes }).open();
    }
  }
}

const asTexts = (texts: string | SpinnerTexts) => (typeof texts === "string" ? { title: texts } : texts);

/** A dark flash would be a shock where the header is white. */
const isOnWhiteScreen = (): boolean => getActiveView()?.colorStyle === "dark";

export type { UiInterface };

/** Made with its module, so that start-up can use it before there is a sandbox. */
export const uiInterface = new UiInterface();
