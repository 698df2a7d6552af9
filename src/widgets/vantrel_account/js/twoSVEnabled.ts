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
      <div class="success">
        ${icon(checkCircle)}
        <h2>${t("2-Step Verification is now on.")}</h2>
        <p>${t("We'll ask you for a verification code when you log in from a new device.")}</p>
      </div>
      <button class="button primary done">${t("Done")}</button>
    `;
  }
}
