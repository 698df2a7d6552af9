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
export interface SpinnerTexts extends Pick<WaitOptions, "title" | "message" | "classes" | "label"> {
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
 * title. Use `during`. `showSpinner` and `hideSpinner` share a single request without an owner; they are for flows
 * that begin in one module and end in another, such as the sign-in.
 */
class UiInterface {
  /** While set, `hideSpinner` and `finishSpinner` do nothing. */
  holdSpinner = false;
  readonly #requests = new Set<Request>();
  /** From `showSpinner` until it is hidden or finished, also when a dialog kept it from showing. */
  #unowned: Request | undefined;
  #dialog: WaitDialog | undefined;
  #isBlocked = false;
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

  showWhiteThemeSpinner(title: Content = "", classes: WaitOptions["classes"] = {}): this {
    return this.showSpinner(title, { classes: { main: whiteTheme, ...classes } });
  }

  /** A spinner opened with `autoClose` yields only to force. */
  hideSpinner(force = false): void {
    const request = this.#unowned;
    if (this.holdSpinner || !request || (request.autoClose && !force)) return;
    this.#unowned = undefined;
    this.#remove(request);
  }

  forceHideSpinner(): void {
    this.holdSpinner = false;
    this.hideSpinner();
  }

  /** A check mark in place of the circle, and the new title. The finished spinner closes itself after `autoClose`. */
  finishSpinner(title: Content = "", options: WaitOptions = {}): void {
    const request = this.#unowned;
    if (this.holdSpinner || !request) return;
    this.#unowned = undefined;
    this.#finish(request, title, options);
  }

  blockSpinner(): this {
    this.#isBlocked = true;
    return this;
  }

  unblockSpinner(): this {
    this.#isBlocked = false;
    return this;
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
    const requests = this.#isOverlayShown ? [] : [...this.#requests];
    const request = requests.find(({ title }) => title) ?? requests[0];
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

/** A dark flash would be a shock on the white screens of the setup. */
function isOnWhiteScreen(): boolean {
  const { path, view } = getActiveView() ?? {};
  if (!path || !view) return false;
  return (
    path.includes("vantrel_nodes_setup") ||
    view.el.querySelector(".threeRowLayout.dark, .whiteTheme") !== null
  );
}

export type { UiInterface };

/** Made with its module, so that start-up can use it before there is a sandbox. */
export const uiInterface = new UiInterface();
