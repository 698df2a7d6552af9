import { device } from "../../runtime/device";
import { type Drag, delegate } from "../../runtime/mvc/gestures";

/** What a fling adds to the pan's own time and distance, by its speed in pixels per millisecond. */
const flings = [
  { time: 600, distance: 100 },
  { time: 500, distance: 300 },
  { time: 400, distance: 600 },
];

const easeInOut = (part: number) => 0.5 - Math.cos(part * Math.PI) / 2;

/** Scrolls an element sideways by the finger, and lets it run on after a quick pan. One element at a time. */
export class HorizontalScrolling {
  #el: HTMLElement | undefined;
  #stop: (() => void) | undefined;
  /** The finger's distance from its start at the latest movement. */
  #last = 0;
  /** Every other pan may end in a fling. */
  #isFinished = false;
  #frame = 0;

  init({ $el }: { $el: HTMLElement }): void {
    this.#stop?.();
    this.#el = $el;
    this.#isFinished = false;
    $el.style.touchAction = "pan-y";
    this.#stop = delegate($el, {
      drag: (event) => {
        const { drag } = event as PointerEvent;
        if (drag) this.#pan(drag);
      },
    });
  }

  #pan({ deltaX, velocityX, isFirst, isFinal }: Drag): void {
    cancelAnimationFrame(this.#frame);
    if (!this.#el) return;
    if (!isFirst) this.#el.scrollLeft -= deltaX - this.#last;
    this.#last = deltaX;
    if (isFinal && device.os !== "ios") this.#end(deltaX, velocityX);
  }

  #end(deltaX: number, velocityX: number): void {
    this.#isFinished = !this.#isFinished;
    const speed = Math.round(Math.abs(velocityX));
    const added = flings[Math.min(speed, flings.length) - 1];
    if (!this.#isFinished || !added) return;
    const distance = Math.abs(deltaX);
    this.#fling(Math.sign(deltaX) * (distance + added.distance), Math.round(distance / speed) + added.time);
  }

  #fling(distance: number, time: number): void {
    const el = this.#el as HTMLElement;
    const from = el.scrollLeft;
    const start = performance.now();
    const step = () => {
      const part = Math.min(1, (performance.now() - start) / time);
      el.scrollLeft = from - distance * easeInOut(part);
      if (part < 1) this.#frame = requestAnimationFrame(step);
    };
    step();
  }
}
