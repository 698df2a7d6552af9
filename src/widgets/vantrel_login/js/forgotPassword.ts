/*
 * Asks the cloud for a reset mail, with the user name as the one field of the form. A tap on the
 * button runs the inherited `submit`, which clears old messages and then calls `send`. That looks
 * the account up, saves the model and shows a notice whose callback leads back to the sign-in. The
 * form, the lookup and the resend link share one user name, kept in the model.
 */
import { html } from "lit-html";
import { accountStatus, cloudLogin, forgotPassword } from "../../../extensions/models/account";
import { markup, t } from "../../../runtime/text/translate";
import { resendValidationEmail, showResetNotice } from "../../../shared/sharedFunctions/accountEmails";
import { FormPage } from "./formPage";

/** Has the cloud mail instructions for a new password. */
export class ForgotPasswordView extends FormPage<typeof forgotPassword> {
  override viewName = "forgotPassword";
  override headerText = "Reset Password";
  override restart = true;
  override model = forgotPassword;

  /**
   * This table replaces the inherited one, so the entry for the submit button has to stand here
   * again.
   */
  override events = {
    "tap .btnSubmit": () => this.submit(),
    "tap .resend": (_: Event, offer: HTMLElement) => resendValidationEmail(this.sandbox, this.#email, offer),
  };

  get #email(): string {
    return this.model.get("username") ?? "";
  }

  override beforeRender(): void {
    // The model outlives the view, so a message from an earlier visit is cleared before the form
    // is drawn.
    this.clearMessages();
    // Most people come from the sign-in, where they have typed it already.
    this.model.set("username", cloudLogin.get("session.account.username") || this.#email);
    super.beforeRender();
  }

  override content() {
    return html`
      <form class="form">
        <div class="card">${this.formBuilder.build(["username"])}</div>
        <button type="button" class="button primary btnSubmit">${t("Reset Password")}</button>
      </form>
    `;
  }

  /** Without this screen's model: the account that is created has its own. */
  protected override followLink(view: string): void {
    super.followLink(view, { model: undefined });
  }

  override backButtonCallback(): void {
    this.sandbox.history.back("vantrel_login/login2");
  }

  protected async send(): Promise<void> {
    try {
      await this.sandbox.uiInterface.during("", async () => {
        // Only an account that exists has a password to reset.
        accountStatus.set({ username: this.#email });
        // The lookup comes before the save: if it rejects, the save is skipped and no mail is
        // asked for.
        await accountStatus.fetch({ isQuiet: true });
        await this.model.save(null, { isQuiet: true });
      });
    } catch (failure) {
      // Failures of the lookup and of the save both end here, and the return keeps the notice from
      // appearing.
      this.explain(failure);
      return;
    }
    showResetNotice(
      this.sandbox,
      markup(
        "Check your email, we just sent you instructions to reset your password.<br><br><div class='spam'>If you didn't see an email from Vantrel in your inbox, check your Junk or Spam folders.</div>",
      ),
      () => this.backButtonCallback(),
    );
  }
}
