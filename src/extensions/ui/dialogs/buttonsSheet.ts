/*
 * Draws one button per option and hands the tapped option's value to a callback. The value travels
 * through the DOM: the template writes `optVal` to `data-opt-val`, and the delegated tap handler
 * reads it back as `dataset["optVal"]`, so it arrives as a string.
 */
import { html } from "lit-html";
import type { EventTable } from "../../../runtime/mvc/gestures";
import { Dialog, type DialogOptions } from "./dialog";
import { kinds } from "./kinds";
import { type Areas, type Content, closeButton } from "./template";

export interface ButtonsSheetOptions extends DialogOptions {
  options?: readonly { optVal: string; value: Content }[];
  passSelectedValuetoView?(optVal: string): void;
}

/** A list of choices at the foot of the screen. */
export class ButtonsSheet extends Dialog<ButtonsSheetOptions> {
  protected readonly kind = kinds.ButtonsSheet;

  selectedOption(optVal: string): void {
    // Closing comes first, so the callback may open another dialog. Without the cancelling flag
    // `cancelCallback` stays silent: a choice is no cancel.
    this.clear();
    this.options.passSelectedValuetoView?.(optVal);
  }

  protected override events(): EventTable {
    return {
      ...super.events(),
      "tap .action": (_, element) => this.selectedOption(element.dataset["optVal"] ?? ""),
    };
  }

  protected override template({ header }: Areas): unknown {
    const { options = [] } = this.options;
    return html`
      ${closeButton()} ${header}
      <ul class="body options">
        ${options.map(
          ({ optVal, value }) => html`
            <li>
              <button class="row action" data-opt-val=${optVal}><span class="text"><bdi>${value}</bdi></span></button>
            </li>
          `,
        )}
      </ul>
    `;
  }
}
