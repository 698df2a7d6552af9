import { html } from "lit-html";
import { Dialog, type DialogOptions } from "./dialog";
import { kinds } from "./kinds";
import { type Areas, closeButton } from "./template";

export interface TimerOptions extends DialogOptions {
  /** Seconds; two minutes unless given. */
  time?: number;
}

const tick = 100;

const clock = (seconds: number) =>
  `${Math.floor(seconds / 60)}:${String(Math.floor(seconds % 60)).padStart(2, "0")}`;

/** Counts down while the user does something by hand. Every way out runs the cancel callback. */
export class Timer extends Dialog<TimerOptions> {
  protected readonly kind = kinds.Timer;
  /** Milliseconds since the epoch; nothing while the count has not begun. */
  #end: number | undefined;

  override open(options?: Partial<TimerOptions>): this {
    this.#end = undefined;
    return super.open(options);
  }

  /** Counts from the full time. */
  start(): void {
    const isCounting = this.#end !== undefined;
    this.#end = Date.now() + this.#time * 1000;
    if (!isCounting) this.layer?.after(tick, this.#watch);
  }

  stop(): void {
    this.cancel();
  }

  get #time(): number {
    return this.options.time ?? 120;
  }

  get #left(): number {
    return this.#end === undefined ? this.#time : Math.max(0, (this.#end - Date.now()) / 1000);
  }

  readonly #watch = (): void => {
    if (this.#left === 0) {
      this.stop();
      return;
    }
    this.draw();
    this.layer?.after(tick, this.#watch);
  };

  protected override template({ message }: Areas): unknown {
    const elapsed = 100 - (this.#left / this.#time) * 100;
    return html`
      ${closeButton()}
      <div class="body">
        ${message}
        <div class="timer" role="timer">
          <svg viewBox="0 0 120 120" aria-hidden="true">
            <circle class="track" cx="60" cy="60" r="54" />
            <circle class="left" cx="60" cy="60" r="54" pathLength="100" stroke-dashoffset=${-elapsed} />
          </svg>
          <span class="time">${clock(this.#left)}</span>
        </div>
      </div>
    `;
  }
}
