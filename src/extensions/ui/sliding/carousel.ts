import chevronLeft from "icon:chevron_left";
import chevronRight from "icon:chevron_right";
import { html } from "lit-html";
import { AsyncDirective, directive } from "lit-html/async-directive.js";
import { createRef, ref } from "lit-html/directives/ref.js";
import { icon } from "../../../partials/icon";
import { afterTap } from "../../../runtime/idle";
import { t } from "../../../runtime/text/translate";
import { type Slider, slideTo, startSlider } from "./slider";
import "./carousel.css";

export interface CarouselOptions {
  /** What screen readers call it; already translated. */
  label: string;
  slides: readonly unknown[];
  /** The slide that is shown */
  index: number;
  /** After a swipe or a tap on an arrow. The screen redraws with the new index. */
  onSelect(index: number): void;
}

/** A swipe over this share of the width moves on, however slow it is. */
const shortestSwipe = 0.1;

class Carousel extends AsyncDirective {
  readonly #viewport = createRef<HTMLElement>();
  #options!: CarouselOptions;
  #slider: Slider | undefined;
  #resizes: ResizeObserver | undefined;

  render(options: CarouselOptions): unknown {
    const isFirst = !this.#options;
    this.#options = options;
    if (isFirst) this.reconnected();
    slideTo(this.#slider, options.index);

    const { label, slides, index } = options;
    const arrow = (name: string, drawing: typeof chevronLeft, to: number) => html`
      <button class="iconButton arrow" aria-label=${name} aria-disabled=${!(to in slides)} @click=${(event: Event) => afterTap(event, () => this.#select(to))}>
        ${icon(drawing, { directed: true })}
      </button>
    `;
    return html`
      <div class="carousel" role="group" aria-label=${label}>
        ${arrow(t("Previous"), chevronLeft, index - 1)}
        <div class="viewport" ${ref(this.#viewport)}>
          <div aria-live="polite">
            ${slides.map((slide, own) => html`<div class="slide" ?inert=${own !== index}>${slide}</div>`)}
          </div>
        </div>
        ${arrow(t("Next"), chevronRight, index + 1)}
      </div>
    `;
  }

  /** The slider starts once the viewport has a size, which a screen that is not shown yet lacks. */
  override reconnected(): void {
    queueMicrotask(() => {
      const viewport = this.#viewport.value;
      if (!viewport || !this.isConnected || !("ResizeObserver" in window)) return;
      this.#resizes?.disconnect();
      this.#resizes = new ResizeObserver(() => {
        // In a task of its own: this one lays the screen out.
        setTimeout(() => {
          if (this.isConnected) this.#slider ??= this.#start(viewport);
        });
      });
      this.#resizes.observe(viewport);
    });
  }

  override disconnected(): void {
    this.#resizes?.disconnect();
    const track = this.#slider?.containerNode();
    const transform = track?.style.transform ?? "";
    this.#slider?.destroy();
    this.#slider = undefined;
    // The shown slide stays in place while its screen slides out.
    if (track) track.style.transform = transform;
  }

  #start(viewport: HTMLElement): Slider | undefined {
    // The slider would measure its slides wrongly under the transform of the last showing.
    viewport.firstElementChild?.removeAttribute("style");
    const direction = document.documentElement.dir === "rtl" ? "rtl" : "ltr";
    const slider = startSlider(viewport, { direction, startIndex: this.#options.index });
    slider?.on("pointerUp", () => {
      const { index, slides } = this.#options;
      const flungTo = slider.selectedScrollSnap();
      const dragged = slider.scrollProgress() * (slides.length - 1) - index;
      const isSwipe = flungTo === index && Math.abs(dragged) >= shortestSwipe;
      this.#select(isSwipe ? index + Math.sign(dragged) : flungTo);
    });
    return slider;
  }

  #select(index: number): void {
    const { slides, index: shown, onSelect } = this.#options;
    if (index in slides && index !== shown) onSelect(index);
  }
}

/** One slide at a time between two arrows; it does not wrap around. `${carousel({label, slides, index, onSelect})}` */
export const carousel = directive(Carousel);
