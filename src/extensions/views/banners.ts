import checkCircle from "icon:check_circle";
import errorIcon from "icon:error";
import { html, nothing } from "lit-html";
import { icon } from "../../partials/icon";

/** The success and the failure banner of a screen, which stand between its header and its content. */
export class Banners {
  readonly #onChange: () => void;
  #success: { message: unknown; kind: string } | undefined;
  #failure: string | undefined;

  constructor(onChange: () => void) {
    this.#onChange = onChange;
  }

  clear(): void {
    this.#success = undefined;
    this.#failure = undefined;
  }

  showSuccess(message: unknown, kind: string): void {
    this.#success = { message, kind };
    this.#onChange();
  }

  hideSuccess(): void {
    if (!this.#success) return;
    this.#success = undefined;
    this.#onChange();
  }

  /** Once the tap under way is over: the banner must not move what is under the finger. */
  dismissSuccess(): void {
    const success = this.#success;
    setTimeout(() => success === this.#success && this.hideSuccess());
  }

  showFailure(message: string): void {
    this.#failure = message;
    this.#onChange();
  }

  hideFailure(): void {
    if (this.#failure === undefined) return;
    this.#failure = undefined;
    this.#onChange();
  }

  template(): unknown {
    const success = this.#success;
    return html`
      <div role="status">
        ${
          success
            ? html`
                <p class="confirmationMsg herald ${success.kind}">${icon(checkCircle)} <span>${success.message}</span></p>
              `
            : nothing
        }
      </div>
      <div role="alert">
        ${this.#failure === undefined ? nothing : html`<p class="failMsg herald">${icon(errorIcon)} ${this.#failure}</p>`}
      </div>
    `;
  }
}
