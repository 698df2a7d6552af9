import { html, nothing } from "lit-html";
import { adminPasswordModel } from "../../../extensions/models/coreModel";
import { t } from "../../../runtime/text/translate";

/** What the owner once wrote down to remember the router's password by. It is shown when asked for. */
export class PasswordHint {
  readonly #redraw: () => void;
  #isKnown = false;
  #isShown = false;

  constructor(redraw: () => void) {
    this.#redraw = redraw;
  }

  async read(): Promise<void> {
    await adminPasswordModel.fetch({ isQuiet: true });
    this.#isKnown = true;
    this.#redraw();
  }

  /** Another router has another hint. */
  forget(): void {
    this.#isKnown = false;
    this.#isShown = false;
  }

  get text(): string {
    return adminPasswordModel.get("passwordHint");
  }

  toggle(): void {
    this.#isShown = !this.#isShown;
    this.#redraw();
  }

  link() {
    if (!this.#isKnown) return nothing;
    return html`
      <button type="button" class="link showHint" aria-expanded=${this.#isShown}>
        ${this.#isShown ? t("Hide Hint") : t("Show Hint")}
      </button>
    `;
  }

  template() {
    if (!this.#isShown) return nothing;
    return html`<p class="hint"><bdi>${this.text || t("You have not specified a password hint.")}</bdi></p>`;
  }
}
