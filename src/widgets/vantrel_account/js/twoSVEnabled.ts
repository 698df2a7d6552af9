/*
 * Closes the way through turning two-step verification on. It hides the keyboard left from typing
 * the code, and Done takes the path of the back button, which opening the screen points at the
 * delivery methods. Going back therefore does not return to the code screen, whose code has been
 * used.
 */
import checkCircle from "icon:check_circle";
import { html } from "lit-html";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { icon } from "../../../partials/icon";
import { t } from "../../../runtime/text/translate";

/** Confirms that the first delivery method is on. */
export class TwoSVEnabled extends PageBaseView {
  override viewName = "twoSVEnabled";
  override headerText = "Confirmation";
  override events = { "tap .done": () => this.backButtonCallback() };

  override hasBackButton(): boolean {
    return false;
  }

  override afterOpen(): void {
    this.hideKeyboard();
    this.backButtonPath = "vantrel_account/twoStepVerification";
  }

  override content() {
    return html`
      ${icon(checkCircle)}
      <h2 class="claim">${t("2-Step Verification is now on.")}</h2>
      <p class="subline">${t("We'll ask you for a verification code when you log in from a new device.")}</p>
    `;
  }

  override footer() {
    return html`<footer><button class="button primary done">${t("Done")}</button></footer>`;
  }
}
