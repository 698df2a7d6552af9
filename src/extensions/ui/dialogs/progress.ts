import { html } from "lit-html";
import { t } from "../../../runtime/text/translate";
import { Dialog, type DialogOptions } from "./dialog";
import { kinds } from "./kinds";
import type { Areas } from "./template";

/**
 * A bar that its caller moves, in a dialog that its caller closes. The bar takes the picture's place; a
 * `baseTemplate` may draw its own instead (`progressBar` with `currentProgress` inside).
 */
export class Progress extends Dialog {
  protected readonly kind = kinds.Progress;
  #wasOpened = false;

  override open(options?: DialogOptions): this {
    this.#wasOpened = true;
    return super.open(options);
  }

  /** Moves the bar to a width such as "37.50%". Opens the dialog if it never was. */
  update(width?: string): void {
    if (!this.#wasOpened) this.open();
    this.#move(width);
  }

  /** Back to the start, at once. */
  reset(): void {
    this.#bar?.classList.add("still");
    this.#move();
  }

  show(): void {
    this.#bar?.classList.remove("hidden", "still");
  }

  hide(): void {
    this.#bar?.classList.add("hidden");
    this.reset();
  }

  protected override areas(): Areas {
    const bar = html`
      <div class="progressBar" role="progressbar" aria-label=${t("Progress")}>
        <div class="currentProgress"></div>
      </div>
    `;
    return { ...super.areas(), image: bar };
  }

  get #bar(): HTMLElement | null | undefined {
    return this.$template?.querySelector<HTMLElement>(".progressBar");
  }

  #move(width = "0%"): void {
    this.#bar?.style.setProperty("--progress", width);
    this.#bar?.setAttribute("aria-valuenow", String(Math.round(Number.parseFloat(width))));
  }
}
