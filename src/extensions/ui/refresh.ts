import refreshIcon from "icon:refresh";
import { html } from "lit-html";
import { icon } from "../../partials/icon";
import { delegate } from "../../runtime/mvc/gestures";
import { t } from "../../runtime/text/translate";
import { type RefreshContext, RefreshMachine, type RefreshSettings } from "./refreshMachine";

export interface RefreshOptions {
  view: { readonly el: HTMLElement };
  /** Names the refresh; screens with the same id share it. */
  refreshID: string;
  refreshConfig: RefreshSettings;
  onComplete?(context: RefreshContext): void;
  onError?(context: RefreshContext): void;
}

/** For a screen's header. */
export const refreshButton = () =>
  html`<button class="iconButton refreshBtn" aria-label=${t("Refresh")}>${icon(refreshIcon)}</button>`;

/** One turn of the arrow, in milliseconds. */
const turnTime = 1267;

/** A screen that is drawn afresh gets a new object; the old one must not answer beside it. */
const listening = new WeakMap<HTMLElement, () => void>();

/** The refresh button of a screen: its arrow turns until everything has been read anew. */
export class Refresh {
  stateMachine!: RefreshMachine;
  #options!: RefreshOptions;
  #turningSince: number | undefined;

  init(options: RefreshOptions): void {
    this.#options = options;
    this.stateMachine = RefreshMachine.of(options.refreshID, options.refreshConfig);
    const { el } = options.view;
    listening.get(el)?.();
    const undelegate = delegate(el, { "tap .refreshBtn": () => this.#start() });
    listening.set(el, () => {
      undelegate();
      this.stateMachine.event.off("finish", this.#complete);
      this.stateMachine.event.off("error", this.#fail);
    });
    this.#listen();
    if (this.stateMachine.context.isSending) this.animate();
  }

  get isAnimating(): boolean {
    return this.#turningSince !== undefined;
  }

  /** Turns the arrow until the refresh that is under way has ended. */
  animate(): void {
    this.#turningSince ??= Date.now();
    this.#button?.setAttribute("aria-busy", "true");
    this.#listen();
  }

  #start(): void {
    if (!this.stateMachine.context.isSending) this.animate();
    this.stateMachine.send("SEND");
  }

  get #button(): Element | null {
    return this.#options.view.el.querySelector(".refreshBtn");
  }

  /** Each end of a refresh is answered once. */
  #listen(): void {
    this.stateMachine.event.once("finish", this.#complete);
    this.stateMachine.event.once("error", this.#fail);
  }

  readonly #complete = (context: RefreshContext): void => {
    this.#windDown();
    this.#options.onComplete?.(context);
  };

  readonly #fail = (context: RefreshContext): void => {
    this.#windDown();
    this.#options.onError?.(context);
  };

  /** The arrow ends its turn. */
  #windDown(): void {
    if (this.#turningSince === undefined) return;
    const rest = turnTime - ((Date.now() - this.#turningSince) % turnTime);
    this.#turningSince = undefined;
    setTimeout(() => {
      if (!this.isAnimating) this.#button?.removeAttribute("aria-busy");
    }, rest);
  }
}
