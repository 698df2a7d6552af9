import { html } from "lit-html";
import { accountStatus, forgotPassword } from "../../../extensions/models/account";
import { FormBuilder } from "../../../extensions/ui/forms/formBuilder";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { markup, t } from "../../../runtime/text/translate";
import { resendValidationEmail, showResetNotice } from "../../../shared/sharedFunctions/accountEmails";
import { makeTappable } from "./messages";

/** Has the cloud mail instructions for a new password. */
export class ForgotPasswordView extends PageBaseView<object, typeof forgotPassword> {
  override viewName = "forgotPassword";
  override headerText = "Reset Password";
  override restart = true;
  override model = forgotPassword;
  declare formBuilder: FormBuilder;

  override events = {
    "tap .btnSubmit": () => this.resetPassword(),
    "tap .resend": (_: Event, offer: HTMLElement) => resendValidationEmail(this.sandbox, this.#email, offer),
  };

  get #email(): string {
    return this.model.get("username") ?? "";
  }

  override beforeRender(): void {
    this.#clearMessages();
    this.formBuilder = new FormBuilder(this, { editOnly: true });
  }

  override content() {
    return html`
      <form class="form">
        <div class="card">${this.formBuilder.build(["username"])}</div>
        <button type="button" class="button primary btnSubmit">${t("Reset Password")}</button>
      </form>
    `;
  }

  override onError(): void {
    makeTappable(this.el);
  }

  override backButtonCallback(): void {
    this.sandbox.history.back("vantrel_login/login2");
  }

  async resetPassword(): Promise<void> {
    this.#clearMessages();
    const errors = this.formBuilder.validate();
    if (errors) {
      this.formBuilder.showErrors(errors);
      return;
    }
    const { uiInterface } = this.sandbox;
    uiInterface.showSpinner();
    uiInterface.holdSpinner = true;
    try {
      // Only an account that exists has a password to reset.
      accountStatus.set({ username: this.#email });
      await accountStatus.fetch();
      await this.model.save();
    } catch {
      // The models have said why.
      return;
    } finally {
      uiInterface.forceHideSpinner();
    }
    showResetNotice(
      this.sandbox,
      markup(
        "Check your email, we just sent you instructions to reset your password.<br><br><div class='spam'>If you didn't see an email from Vantrel in your inbox, check your Junk or Spam folders.</div>",
      ),
      () => this.backButtonCallback(),
    );
  }

  #clearMessages(): void {
    this.model.errorHandler.clear();
    accountStatus.errorHandler.clear();
  }
}
