/*
 * Fetches a router's password hint and draws the link that shows or hides it. `read` and `toggle`
 * change the state and then call the owner's redraw, while `forget` changes it silently.
 */
import { html, nothing } from "lit-html";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import type { DiscoveredRouter } from "../../../extensions/discoveredRouters/discoveredRouters";
import { requestTo } from "../../../extensions/discoveredRouters/requestTo";
import { t } from "../../../runtime/text/translate";

/** What the owner once wrote down to remember the router's password by. It is shown when asked for. */
export class PasswordHint {
  readonly #redraw: () => void;
  #router: DiscoveredRouter | undefined;
  #text: string | undefined;
  #isShown = false;

  constructor(redraw: () => void) {
    this.#redraw = redraw;
  }

  /** Older routers keep no hint. */
  async read(router: DiscoveredRouter): Promise<void> {
    // This return leaves an earlier router's text in place, so `forget` has to come before `read`
    // when the router changes.
    if (!router.info.services.join().includes("/core/Core3")) return;
    this.#router = router;
    const { output } = await vrex.send("/core/GetAdminPasswordHint", {}, requestTo(router));
    // A `forget` or a newer `read` during the request has changed the router; the late answer is
    // dropped.
    if (this.#router !== router) return;
    this.#text = output.passwordHint ?? "";
    this.#redraw();
  }

  /** Another router has another hint. */
  forget(): void {
    this.#router = undefined;
    this.#text = undefined;
    this.#isShown = false;
  }

  get text(): string {
    return this.#text ?? "";
  }

  toggle(): void {
    this.#isShown = !this.#isShown;
    this.#redraw();
  }

  link() {
    // Undefined means that no answer has come. A router that answered without a hint still gets a
    // link.
    if (this.#text === undefined) return nothing;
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
