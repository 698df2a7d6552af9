export interface ShrinkOptions {
  /** Pixels that the header keeps. */
  scrollStop?: number;
  /** Scrolled further than this, the content hides the header's icon. */
  iconHidePosition?: number;
  onShrink?: () => void;
}

/**
 * A tall header that gets smaller while the content scrolls. `topHeader` stands first in the scrolling `content`
 * and sticks to its top; what it loses in height it gains as a margin, so that the content keeps its place.
 */
export class HeaderShrink {
  readonly #el: HTMLElement;
  readonly #options: ShrinkOptions;
  readonly #content: HTMLElement | null;
  readonly #header: HTMLElement | null;
  readonly #fullHeight: number;

  constructor(view: { readonly el: HTMLElement }, options: ShrinkOptions = {}) {
    this.#el = view.el;
    this.#options = options;
    this.#content = view.el.querySelector<HTMLElement>(".content");
    this.#header = view.el.querySelector<HTMLElement>(".topHeader");
    this.#fullHeight = this.#header?.offsetHeight ?? 0;
    this.on();
  }

  on(): void {
    this.#content?.addEventListener("scroll", this.#shrink, { passive: true });
  }

  off(): void {
    this.#content?.removeEventListener("scroll", this.#shrink);
  }

  readonly #shrink = (): void => {
    const { scrollStop = 200, iconHidePosition = 30, onShrink } = this.#options;
    const scrolled = this.#content?.scrollTop ?? 0;
    const height = Math.max(scrollStop, this.#fullHeight - scrolled);
    if (this.#header) {
      this.#header.style.height = `${height}px`;
      this.#header.style.marginBottom = `${this.#fullHeight - height}px`;
    }
    this.#el.querySelector(".iconContent")?.classList.toggle("fadeHide", scrolled > iconHidePosition);
    onShrink?.();
  };
}
