/*
 * Checks the one-time code that adds a delivery method. The screen opens while the code may still
 * be on its way, and gets the promise of that sending to show its failure. Submitting turns each
 * result into an outcome: an accepted code marks two-step verification as on and leads away, while
 * the others show a message or ask for another code. What is typed lives in a field, so a redraw
 * keeps it.
 */
import { html } from "lit-html";
import { mfaMethodsCollection } from "../../../extensions/models/account";
import { accountManagementModel, preferencesModel } from "../../../extensions/models/account/management";
import { isUnanswered } from "../../../extensions/models/requests";
import { cannotTell, checkedWrite } from "../../../extensions/saving/checkedWrite";
import { codeField } from "../../../extensions/twoStepVerification/codeField";
import { errorMessages, isOtpValueValid } from "../../../extensions/twoStepVerification/codes";
import type { CodeMethod, RefusedCode } from "../../../extensions/twoStepVerification/twoStepVerification";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { markup, t } from "../../../runtime/text/translate";
import { failureOf } from "../../../vrex-js/failure";
import { findMethod, readMethods, setMfaEnabled } from "./preferences";

/** Takes the code that switches a delivery method on. */
export class TwoSVEnterVerificationCode extends PageBaseView<
  OptionsOf<"vantrel_account/twoSVEnterVerificationCode">
> {
  override viewName = "twoSVEnterVerificationCode";
  override headerText = "2-Step Verification";
  override shouldReinitialize = "forward" as const;
  #code = "";
  #error = "";
  #isSaving = false;

  override events = {
    "input input": (_: Event, input: HTMLElement) => {
      // Input during a check is not taken over, so the field keeps the code that was submitted.
      if (!this.#isSaving) this.#code = (input as HTMLInputElement).value;
      this.#show("");
    },
    "tap .btnSubmit": () => this.#submit(),
    "tap .resend": () => this.#resend(),
  };

  get #method(): CodeMethod {
    return this.options.currentMethod ?? "email";
  }

  override beforeRender(): void {
    this.#code = "";
    this.#error = "";
    const { sending } = this.options;
    // The screen can be opened again with another sending before this one fails. Comparing the
    // promises keeps an old failure from showing up over the newer code.
    sending?.catch(() => sending === this.options.sending && this.#show(errorMessages().unexpectedOtpError));
  }

  /** The user has left the app to read the code; what is typed stays. */
  override onResume(): void {}

  override content() {
    const target =
      this.#method === "sms"
        ? accountManagementModel.get("account.preferences.mobile.composedPhoneNumber")
        : this.sandbox.connectivity.getCredentials().username;
    return html`
      <p class="lead">${markup("Enter the verification code sent to {value}.", { value: html`<bdi dir="ltr">${target}</bdi>` })}</p>
      <div class="card">
        ${codeField({
          id: `${this.cid}-code`,
          value: this.#code,
          error: this.#error,
          info: t("For your protection, this code will expire in 15 minutes."),
        })}
      </div>
      <button class="button primary btnSubmit" ?disabled=${this.#code === "" || this.#isSaving}>${t("Next")}</button>
      <button class="button plain resend">${t("Resend code")}</button>
    `;
  }

  #show(error: string): void {
    this.#error = error;
    this.update();
  }

  async #submit(): Promise<void> {
    // A second tap while the first check runs would send the same code twice.
    if (this.#isSaving) return;
    this.#isSaving = true;
    this.#show("");
    // A code of the wrong form is refused here without a request, and ends in the same message as
    // one the cloud finds invalid.
    const outcome = isOtpValueValid(this.#code) ? await this.#confirm() : "Invalid Code";
    this.#isSaving = false;
    this.update();
    if (outcome === "accepted") this.#finish();
    else if (outcome === "resent") this.#code = "";
    else if (outcome === "Invalid Code") this.#show(errorMessages().invalidOtpError);
    else if (outcome === "unknown") this.#show(cannotTell());
    else if (outcome === "Unknown Error") this.#show(errorMessages().unexpectedOtpError);
  }

  #confirm(): Promise<RefusedCode | "unknown"> {
    const { twoStepVerification, uiInterface } = this.sandbox;
    // This promise turns a failed write into an outcome. A request without an answer becomes
    // "unknown", as the code may or may not have been taken; an answered refusal goes to the
    // shared handler, which names the outcome.
    return uiInterface
      .during("", () => this.#addMethod())
      .then(
        () => "accepted",
        (error: unknown) =>
          isUnanswered(error)
            ? "unknown"
            : twoStepVerification.handleOtpCloudValidationErrors(failureOf(error), this.#method),
      );
  }

  /** The answer may be lost after the cloud took the code, which it would not take again. */
  #addMethod(): Promise<void> {
    return checkedWrite({
      save: () => this.sandbox.twoStepVerification.addMfaMethod(this.#code),
      // The method counts as added if a fresh list contains it. The list has to be read first,
      // because findMethod looks only at the local collection.
      readBack: async () => {
        await readMethods();
        return findMethod(this.#method) !== undefined;
      },
    });
  }

  #finish(): void {
    // Must be read before setMfaEnabled overwrites the flag. The list alone would not do: after a
    // lost answer the read back has already put the first method in it, while the flag still says
    // off, and the confirmation is due.
    const wasOn = preferencesModel.get("preferences.mfaEnabled") && mfaMethodsCollection.length > 0;
    setMfaEnabled(true);
    // A user who left during the check stays where they are; the flag is set all the same.
    if (!this.isOpen) return;
    if (wasOn) this.sandbox.history.back("vantrel_account/twoStepVerification");
    else this.navigate("vantrel_account/twoSVEnabled");
  }

  async #resend(): Promise<void> {
    try {
      // Without a new code the typed one stays, as it may still be good.
      if (!(await this.sandbox.twoStepVerification.showResendCodePopup(this.#method))) return;
      this.#code = "";
      this.#show("");
    } catch {
      this.#show(errorMessages().unexpectedOtpError);
    }
  }
}
