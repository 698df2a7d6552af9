/*
 * Shows a popup whose bar is moved by a timer alone, not by news from the scan. Creating it opens
 * the popup and starts the timer, so whoever creates it must also call `close`, or the timer goes
 * on.
 */
import { html } from "lit-html";
import { Progress } from "../../../extensions/ui/dialogs/progress";
import { t } from "../../../runtime/text/translate";
import { progress } from "../data/stringMap";

const stepDuration = 3000;

const wave = html`<div class="wave" aria-hidden="true">${Array.from({ length: 10 }, (_, place) => html`<span .style=${`--place: ${place}`}></span>`)}</div>`;

/** The popup of a channel scan. Its bar runs from 5 % to 95 % in the estimated time, then starts over at half. */
export class ScanProgress {
  readonly #popup = new Progress({
    title: t(progress.headingTitle),
    message: t(progress.defaultText),
    classes: { main: "vantrel_wireless scanProgress" },
    baseTemplate: ({ header, message, image }) =>
      html`<div class="body">${wave} ${header} ${message} ${image}</div>`,
  }).open();
  readonly #timer: ReturnType<typeof setInterval>;
  #percentage = 0;

  constructor(estimate: number) {
    this.#step(5);
    // The estimate is in milliseconds. For 60000 a step is 3000 * 90 / 60000 = 4.5, so 20 steps
    // lead from 5 to 95 in one minute.
    this.#timer = setInterval(() => this.#step((stepDuration * 90) / estimate), stepDuration);
  }

  /**
   * Translates the message itself, so it takes the untranslated text.
   */
  say(message: string): void {
    this.#popup.updateOptions({ message: t(message) });
  }

  close(): void {
    clearInterval(this.#timer);
    this.#popup.clear();
  }

  #step(increment: number): void {
    this.#percentage += increment;
    this.#popup.update(`${Math.min(this.#percentage, 100)}%`);
    // With steps of 4.5, 99.5 is followed by 104, shown as 100%. The count then falls to 50, and
    // the next step shows 54.5%.
    if (this.#percentage < 100) return;
    this.#percentage = 50;
    this.say(progress.moreTime);
  }
}
