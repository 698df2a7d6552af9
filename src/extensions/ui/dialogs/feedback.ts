import { html } from "lit-html";
import type { EventTable } from "../../../runtime/mvc/gestures";
import { t } from "../../../runtime/text/translate";
import { Dialog, type DialogOptions } from "./dialog";
import { kinds } from "./kinds";
import type { Areas } from "./template";

export interface FeedbackOptions extends DialogOptions {
  /** Gets the typed text; the sheet closes afterwards. */
  confirmCallback?(event: Event, text?: string): void;
  /** For an element of the class `agree` in the message; the sheet stays open. */
  agreeCallback?(event: Event): void;
}

const limit = 280;

/** A sheet with a text box over the whole screen. It sends nothing itself. */
export class Feedback extends Dialog<FeedbackOptions> {
  protected readonly kind = kinds.Feedback;
  #text = "";

  constructor(options?: FeedbackOptions) {
    super({
      message: "Message",
      buttonLabels: { cancel: t("Cancel"), confirm: t("Submit Feedback") },
      ...options,
    });
  }

  override open(options?: Partial<FeedbackOptions>): this {
    this.#text = "";
    return super.open(options);
  }

  protected override answered(event: Event): void {
    this.options.confirmCallback?.(event, this.#text);
  }

  protected override events(): EventTable {
    return {
      ...super.events(),
      "tap .agree": (event) => this.options.agreeCallback?.(event),
      "input textarea": (_, element) => {
        this.#text = (element as HTMLTextAreaElement).value;
        this.draw();
      },
    };
  }

  protected override template({ message, buttons }: Areas): unknown {
    // The question has the focus first: the keyboard would cover half of a sheet that nobody asked for.
    return html`
      <div class="body" tabindex="-1" autofocus>
        ${message}
        <div class="input field">
          <textarea maxlength=${limit} rows="6" aria-label=${t("Your feedback")}></textarea>
          <p class="input-counter info"><span class="active-count">${this.#text.length}</span>/${limit}</p>
        </div>
      </div>
      ${buttons}
    `;
  }
}
