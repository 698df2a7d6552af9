import { html, nothing } from "lit-html";
import { Dialog, type DialogOptions } from "./dialog";
import { kinds } from "./kinds";
import { type Areas, type Content, card } from "./template";

export interface PopupOptions extends DialogOptions {
  /** A second paragraph. A text that is not wanted is given as empty. */
  message2?: Content;
}

/** The dialog of the setup screens. It stands beside the other kinds: only another popup replaces it. */
export class Popup extends Dialog<PopupOptions> {
  protected readonly kind = kinds.Popup;

  constructor(options?: PopupOptions) {
    super({ title: "Popup", message: "Message", message2: "Message2", ...options });
  }

  protected override template(areas: Areas): unknown {
    const { message2 } = this.options;
    const second = message2 ? html`<div class="message message2">${message2}</div>` : nothing;
    return card({ ...areas, message: [areas.message, second] });
  }
}
