import EmblaCarousel, { type EmblaCarouselType, type EmblaOptionsType } from "embla-carousel";

export type Slider = EmblaCarouselType;

/** Lets a finger move the children of the viewport's first child. Unit tests have no layout, and get no slider. */
export function startSlider(viewport: HTMLElement, options: EmblaOptionsType): Slider | undefined {
  if (viewport.offsetWidth === 0) return undefined;
  // The browser scrolls a focused slide into view, which would add to the slider's own transform.
  viewport.onscroll = () => viewport.scrollTo(0, 0);
  return EmblaCarousel(viewport, { watchFocus: false, ...options });
}

export function slideTo(slider: Slider | undefined, index: number): void {
  if (!slider || slider.selectedScrollSnap() === index) return;
  slider.scrollTo(index, matchMedia("(prefers-reduced-motion: reduce)").matches);
}
