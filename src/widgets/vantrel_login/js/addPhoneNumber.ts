/*
 * Draws the optional step for a mobile number and moves on to the account's networks. Next and
 * Skip share one path, which either saves the number first or passes over it, and stays on the
 * page if the save does not succeed.
 */
import "../css/main.css";
import { html } from "lit-html";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { markup, t } from "../../../runtime/text/translate";
import { PhoneNumberForm } from "../../../shared/phoneNumberForm";
import { goToNetwork } from "./goToNetwork";

/** After a sign-up: offers to store a mobile number, then looks for the account's networks. */
export class AddPhoneNumberView extends PageBaseView {
  override viewName = "addPhoneNumber";
  override shouldReinitialize = "forward" as const;
  readonly #form = new PhoneNumberForm(this);
  #isBusy = false;

  /**
   * Next with an empty field counts as a skip, so nothing is checked or stored.
   */
  override events = {
    "tap .btnSubmit": () => this.#next(this.#form.isEmpty),
    "tap .skip": () => this.#next(true),
  };

  override beforeRender(): void {
    this.#form.reset();
  }

  /** Without this hook a long absence would draw the screen afresh, and drop the typed number. */
  override onResume(): void {}

  override title() {
    return markup("Add a mobile number <span>(Optional)</span>");
  }

  override hasBackButton(): boolean {
    return false;
  }

  override content() {
    return html`
      ${this.#form.template()}
      <p class="explanation">${t("If your region is not listed, or you prefer not to provide your mobile phone number, you can skip this step.")}</p>
      <button class="button primary btnSubmit">${t("Next")}</button>
      <button class="button plain skip">${t("Skip")}</button>
    `;
  }

  async #next(isSkipped: boolean): Promise<void> {
    if (this.#isBusy) return;
    // Set before the first `await`, so a second tap cannot save twice or start two searches.
    this.#isBusy = true;
    this.hideKeyboard();
    try {
      await this.sandbox.uiInterface.during("", async () => {
        // When skipped, `save` is not called at all, so even a refused number in the field does
        // not hold the user back.
        if (isSkipped || (await this.#form.save({ isChecked: true }))) await goToNetwork(this.sandbox);
      });
    } finally {
      // Released after a failure too; otherwise both buttons would stay dead.
      this.#isBusy = false;
    }
  }
}
