import check from "icon:check";
import { html, nothing } from "lit-html";
import { icon } from "../../../partials/icon";
import { Dialog, type DialogOptions } from "./dialog";
import { kinds } from "./kinds";
import type { Layer } from "./layer";
import { type Areas, closeButton } from "./template";

export interface WaitOptions extends DialogOptions {
  /** The user may give up waiting. */
  addCancelIcon?: boolean;
  /** Runs after the auto-close that `finish` starts. */
  afterAutoClose?(): void;
}

/** A spinner over the whole screen, which can turn into a check mark. An `autoClose` starts no timer before `finish`. */
export class WaitDialog extends Dialog<WaitOptions> {
  protected readonly kind = kinds.Wait;
  /** The showing that has its check mark. */
  #finished: Layer | undefined;

  /** The spinner becomes a check mark with the new title, and buttons if labels are given. */
  finish(options?: Partial<WaitOptions>): void {
    if (!this.isOpen) return;
    this.#finished = this.layer;
    this.updateOptions(options ?? {});
    const { autoClose, afterAutoClose } = this.options;
    if (autoClose) this.closeTimeout(autoClose, afterAutoClose);
  }

  /** However the waiting ends, the cancel callback runs. */
  override clear(): void {
    super.clear(true);
  }

  protected override afterOpen(): void {}

  /** The key must not leave the screen that waits. */
  protected override back(): () => void {
    return () => {
      if (this.options.addCancelIcon) this.cancel();
    };
  }

  protected override template({ header, image, message, buttons }: Areas): unknown {
    const isFinished = this.#finished !== undefined && this.#finished === this.layer;
    return html`
      ${this.options.addCancelIcon ? closeButton() : nothing}
      <div class="body" aria-live="polite">
        ${header}
        <div class="spinner ${isFinished ? "finished" : ""}">
          ${isFinished ? icon(check) : nothing}
        </div>
        ${image} ${message}
      </div>
      ${buttons}
    `;
  }
}
