/*
 * Takes a phone number in one of two modes, set by the isEditing option. The form works on the
 * shared phoneNumberModel; once it has saved, the number is copied to the account and preferences
 * models, which other screens read. Editing then goes back, while a first number goes straight on
 * to a code by text message.
 */
import { html } from "lit-html";
import { accountManagementModel, preferencesModel } from "../../../extensions/models/account/management";
import { phoneNumberModel } from "../../../extensions/models/account/phoneNumber";
import type { Mobile } from "../../../extensions/models/account/preferences";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { isEqual } from "../../../runtime/paths";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { t } from "../../../runtime/text/translate";
import { PhoneNumberForm } from "../../../shared/phoneNumberForm";
import { verifyMethod } from "./verifyMethod";

/** Adds the number that turns on codes by text message, or changes the account's number. */
export class TwoSVEnterPhoneNumber extends PageBaseView<OptionsOf<"vantrel_account/twoSVEnterPhoneNumber">> {
  override viewName = "twoSVEnterPhoneNumber";
  override shouldReinitialize = "forward" as const;
  readonly #form = new PhoneNumberForm(this);
  #currentPhoneNumber: Mobile | undefined;

  override events = { "tap .btnSubmit": () => this.#submit() };

  /**
   * While adding, there is no current number to compare with, so a number that is not empty is
   * enough. While editing, the button stays off until the number differs from the stored one.
   */
  get #canSubmit(): boolean {
    const { isEmpty, isSaving } = this.#form;
    return !isEmpty && !isSaving && !isEqual(phoneNumberModel.getMobile(), this.#currentPhoneNumber);
  }

  override beforeRender(): void {
    const { isEditing } = this.options;
    // The reset comes before the number is remembered. The model then gives the stored number in
    // the same form as it gives the typed one later, and an untouched number compares as equal.
    this.#form.reset(isEditing ? preferencesModel.get("preferences.mobile") : undefined);
    this.#currentPhoneNumber = isEditing ? phoneNumberModel.getMobile() : undefined;
  }

  /** Without this hook a long absence would draw the screen afresh, and drop the typed number. */
  override onResume(): void {}

  override title() {
    return this.options.isEditing ? t("Change Phone Number") : t("2-Step Verification");
  }

  override content() {
    const { isEditing } = this.options;
    return html`
      <p class="lead">
        ${
          isEditing
            ? t(
                "Entering a new number will turn off Text Message as a delivery method (if it was on). Turn it on after making this change if you want to receive verification codes via SMS.",
              )
            : t("Enter the phone number you want us to use for sending you verification codes.")
        }
      </p>
      ${this.#form.template()}
      <p class="explanation">${t("If your region is not listed, we can't send text messages in your region yet. Use email as your delivery method instead.")}</p>
      <button class="button primary btnSubmit" ?disabled=${!this.#canSubmit}>
        ${isEditing ? t("Change Number") : t("Next")}
      </button>
    `;
  }

  async #submit(): Promise<void> {
    if (!this.#canSubmit) return;
    const { isEditing } = this.options;
    // Taken before the wait, so that the models below get the number as it was when the save
    // began, even if the shared model changes meanwhile.
    const mobile = phoneNumberModel.getMobile();
    if (!(await this.sandbox.uiInterface.during("", () => this.#form.save()))) return;
    accountManagementModel.setPhoneNumber(mobile.countryCode, mobile.phoneNumber);
    preferencesModel.set("preferences.mobile", mobile);
    if (isEditing) phoneNumberModel.set("phoneNumberUpdated", true);
    // The user may have left during the save. The models are up to date by then in either case,
    // but a closed screen must not move the user elsewhere.
    if (!this.isOpen) return;
    // The account screen reads the preferences again: the new number may have ended two-step verification.
    if (isEditing) this.backButtonCallback();
    else verifyMethod(this.sandbox, "sms");
  }
}
