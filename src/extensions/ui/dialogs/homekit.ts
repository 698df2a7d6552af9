import { html, nothing } from "lit-html";
import { Alert, type AlertOptions } from "./alert";
import { kinds } from "./kinds";
import { type Areas, type Content, card, closeButton } from "./template";

export interface HomekitOptions extends AlertOptions {
  /** A picture above the title. */
  popupHeaderImage?: Content;
  closeIcon?: boolean;
}

/** An invitation with a picture. The back key declines it, also when no close icon shows. */
export class Homekit extends Alert<HomekitOptions> {
  protected override readonly kind = kinds.Homekit;

  protected override back(): () => void {
    return () => this.cancel();
  }

  protected override template(areas: Areas): unknown {
    const { popupHeaderImage, closeIcon } = this.options;
    return html`
      ${closeIcon ? closeButton() : nothing}
      ${popupHeaderImage ? html`<div class="popupHeaderImage">${popupHeaderImage}</div>` : nothing}
      ${card(areas)}
    `;
  }
}
