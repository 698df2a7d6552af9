import { html, render } from "lit-html";
import { Emitter } from "../runtime/emitter";
import { t } from "../runtime/text/translate";

/** A bar that `ProgressBar` fills. */
export const progressBar = () => html`
  <div class="progress-bar" role="progressbar" aria-label=${t("Progress")}>
    <div class="outline"><div class="bar"></div></div>
  </div>
`;

export interface ProgressStep {
  /** What the screen reports when the step is done. */
  id: string;
  /** Seconds that the step is expected to take. */
  duration?: number;
}

export interface ProgressBarOptions {
  /** Seconds, for a bar without steps. With Infinity it moves only when told to. */
  duration?: number;
  /** Runs once, when the bar is full. */
  callback?: () => void;
}

/** Reports that come close together leave the countdown alone, or its text would jump about. */
const countdownPause = 5000;

const twoDigits = (value: number) => String(value).padStart(2, "0");

/**
 * Fills the `bar` inside a screen over the time that an operation is expected to take, and counts down in the
 * screen's `time` element if it has one. Each step that is reported done re-times the rest.
 */
export class ProgressBar {
  readonly #el: HTMLElement;
  readonly #steps: readonly ProgressStep[];
  readonly #duration: number;
  /** Called when the bar is full. */
  #callbacks: (() => void)[];
  #next = 0;
  /** The movement under way: shares of the whole bar, milliseconds. */
  #run = { from: 0, to: 0, start: 0, time: 0 };
  #end: ReturnType<typeof setTimeout> | undefined;
  #countdown: ReturnType<typeof setInterval> | undefined;
  #countdownStart = Number.NEGATIVE_INFINITY;

  constructor(el: HTMLElement, steps: readonly ProgressStep[] = [], options: ProgressBarOptions = {}) {
    this.#el = el;
    this.#steps = steps;
    this.#duration = options.duration ?? 0;
    this.#callbacks = options.callback ? [options.callback] : [];
  }

  start(): this {
    this.#moveOn();
    return this;
  }

  /** The screen reports a step as done. One reported twice or out of order changes nothing. */
  emit(id: string): void {
    if (this.#steps[this.#next]?.id !== id) return;
    this.#next += 1;
    this.#moveOn();
  }

  update(percentage: number, seconds = 0.3): this {
    this.#animate(percentage / 100, seconds);
    return this;
  }

  /** Fills the bar quickly: the operation has ended before its time. */
  complete(seconds = 0.5, callback?: () => void): void {
    if (callback) this.#callbacks.push(callback);
    this.#animate(1, seconds);
  }

  /** For a screen that closes: neither the countdown nor the callback comes any more. */
  clearTimer(): void {
    clearInterval(this.#countdown);
    clearTimeout(this.#end);
  }

  #moveOn(): void {
    const remaining =
      this.#duration || this.#steps.slice(this.#next).reduce((sum, { duration = 0 }) => sum + duration, 0);
    if (remaining === Number.POSITIVE_INFINITY) return;
    this.#countDown(remaining);
    this.#animate(1, remaining);
  }

  get #position(): number {
    const { from, to, start, time } = this.#run;
    return time === 0 ? to : from + (to - from) * Math.min(1, (Date.now() - start) / time);
  }

  #animate(to: number, seconds: number): void {
    const from = this.#position;
    const time = seconds * 1000;
    this.#run = { from, to, start: Date.now(), time };
    const bar = this.#el.querySelector(".bar");
    const frames = [from, to].map((share) => ({ transform: `scaleX(${share})` }));
    // Not a style transition: the bar informs, and so moves also where motion is reduced.
    bar?.animate?.(frames, { duration: time, fill: "forwards" });
    bar?.closest('[role="progressbar"]')?.setAttribute("aria-valuenow", String(Math.round(from * 100)));
    clearTimeout(this.#end);
    this.#end = setTimeout(() => {
      if (to < 1) return;
      for (const callback of this.#callbacks.splice(0)) callback();
    }, time);
  }

  #countDown(seconds: number): void {
    const start = Date.now();
    if (start - this.#countdownStart < countdownPause) return;
    this.#countdownStart = start;
    clearInterval(this.#countdown);
    this.#countdown = setInterval(() => {
      const left = Math.round(seconds - (Date.now() - start) / 1000);
      if (left < 0) clearInterval(this.#countdown);
      else this.#showTime(left);
    }, 1000);
  }

  #showTime(seconds: number): void {
    for (const element of this.#el.querySelectorAll(".time")) {
      element.textContent = `${twoDigits(Math.floor(seconds / 60))}:${twoDigits(seconds % 60)}`;
    }
  }
}

/** A bar of its own in the given element, filled by the time that has passed. */
export class Progression {
  readonly event = new Emitter<{ progress: [percentage: number]; finished: [] }>();
  readonly #container = document.createElement("div");
  readonly #refresh: number;
  #duration: number;
  #start = 0;
  #timer: ReturnType<typeof setTimeout> | undefined;

  /** Times in milliseconds. */
  constructor(parent: HTMLElement, duration = 60_000, refresh = 300) {
    this.#duration = duration;
    this.#refresh = refresh;
    render(progressBar(), this.#container);
    parent.append(this.#container);
  }

  start(): void {
    this.#start = Date.now();
    this.#show(0);
    this.#wait();
  }

  /** Begins again from the empty bar. */
  reset(duration = this.#duration): void {
    this.#duration = duration;
    this.start();
  }

  remove(): void {
    clearTimeout(this.#timer);
    this.#container.remove();
  }

  #wait(): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => {
      const progress = ((Date.now() - this.#start) / this.#duration) * 100;
      this.#show(progress);
      this.event.emit("progress", progress);
      if (progress < 100) this.#wait();
      else this.event.emit("finished");
    }, this.#refresh);
  }

  #show(percentage: number): void {
    const bar = this.#container.querySelector<HTMLElement>(".bar");
    if (bar) bar.style.transform = `scaleX(${Math.min(1, percentage / 100)})`;
  }
}
