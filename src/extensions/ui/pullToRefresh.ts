import arrowDownward from "icon:arrow_downward";
import { html, render } from "lit-html";
import { icon } from "../../partials/icon";
import { shown } from "../../runtime/screens";

export interface PullOptions {
  /** The screen's scrolling area. */
  content: HTMLElement;
  /** Without it the content only comes back. */
  onRefresh?: () => Promise<unknown>;
}

/** How far the content follows the finger, and must follow it for a refresh. */
const pullHeight = 50;
/** A list that still glides to its top is not being pulled. */
const settleTime = 50;
const glideTime = 400;

/** Pulling a list down from its top reads it anew. One screen at a time uses this. */
export class PullToRefresh {
  #options: PullOptions | undefined;
  #path = "";
  #indicator: HTMLElement | undefined;
  #ending = new AbortController();
  /** Where the finger began; nothing while it pulls nothing. */
  #startY: number | undefined;
  #isRefreshing = false;
  #pull = 0;
  #lastScroll = Number.NEGATIVE_INFINITY;

  init(options: PullOptions): void {
    this.disable();
    this.#options = options;
    this.#path = shown.path;
    this.enable();
  }

  /** Only on the screen that asked for it. */
  enable(): void {
    this.disable();
    if (!this.#options || shown.path !== this.#path) return;
    const { content } = this.#options;
    this.#indicator = document.createElement("div");
    this.#indicator.className = "pullArea";
    render(
      html`<div class="puller">${icon(arrowDownward)}<div class="spinner spinnerInline"></div></div>`,
      this.#indicator,
    );
    content.before(this.#indicator);

    this.#ending = new AbortController();
    const listening = { signal: this.#ending.signal, passive: true };
    const release = () => void this.#release();
    content.addEventListener(
      "touchstart",
      ({ target, touches }) => {
        this.#begin(touches[0]?.clientY ?? 0);
        // On the touched element: once a redraw has removed it, its events no longer reach the content.
        for (const name of ["touchend", "touchcancel"])
          target?.addEventListener(name, release, { ...listening, once: true });
      },
      listening,
    );
    content.addEventListener(
      "touchmove",
      (event) => {
        this.#move(event.touches[0]?.clientY ?? 0);
        // The browser would begin a scroll of its own and report the finger only now and then.
        if (this.#pull > 0 && event.cancelable) event.preventDefault();
      },
      { ...listening, passive: false },
    );
    content.addEventListener(
      "scroll",
      () => {
        this.#lastScroll = Date.now();
      },
      listening,
    );
  }

  /** While a side menu or an edit mode needs the same movement. */
  disable(): void {
    this.#ending.abort();
    this.#indicator?.remove();
    this.#indicator = undefined;
    this.#startY = undefined;
    this.#isRefreshing = false;
    this.#draw(0);
  }

  #begin(y: number): void {
    const content = this.#options?.content;
    const isAtRest = content?.scrollTop === 0 && Date.now() - this.#lastScroll > settleTime;
    this.#startY = isAtRest && !this.#isRefreshing ? y : undefined;
  }

  #move(y: number): void {
    if (this.#startY === undefined) return;
    if (this.#options?.content.scrollTop) this.#startY = undefined;
    this.#draw(this.#startY === undefined ? 0 : Math.min(pullHeight, Math.max(0, y - this.#startY)));
  }

  async #release(): Promise<void> {
    this.#startY = undefined;
    if (this.#isRefreshing || this.#pull === 0) return;
    const { onRefresh } = this.#options ?? {};
    if (this.#pull === pullHeight && onRefresh) {
      const indicator = this.#indicator;
      this.#isRefreshing = true;
      indicator?.classList.add("refreshing");
      await onRefresh().catch(() => {});
      // Switched off meanwhile, or in use on another screen.
      if (indicator !== this.#indicator) return;
      this.#isRefreshing = false;
    }
    this.#glideBack();
  }

  #glideBack(): void {
    const moved = [this.#options?.content, this.#indicator];
    for (const element of moved) element?.classList.add("gliding");
    this.#draw(0);
    setTimeout(() => {
      for (const element of moved) element?.classList.remove("gliding", "refreshing");
    }, glideTime);
  }

  #draw(pull: number): void {
    this.#pull = pull;
    this.#options?.content.style.setProperty("transform", pull ? `translateY(${pull}px)` : "");
    this.#indicator?.style.setProperty("--pull", `${pull}`);
    this.#indicator?.classList.toggle("ready", pull === pullHeight);
  }
}
