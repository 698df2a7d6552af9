/*
 * Has instructions for a new password mailed to the address in the form. The address is taken over
 * from the log-in form, and submit saves the model. A failure is explained in the form, while
 * success brings a dialog whose callback sends BACK.
 */
import { cloudLogin, forgotPassword } from "../../../../extensions/models/account";
import { t } from "../../../../runtime/text/translate";
import type { SetupEvent } from "../../../../shared/machines/setup/events";
import {
  resendValidationEmail,
  showPasswordResetEmailSent,
} from "../../../../shared/sharedFunctions/accountEmails";
import type { Step } from "../../../../shared/stepLayout";
import { pleaseWait } from "../dialogs";
import { SetupForm } from "../setupForm";

/** Has the cloud mail instructions for a new password. */
export class ForgotPassword extends SetupForm<typeof forgotPassword> {
  override model = forgotPassword;

  protected override readonly links = {
    "tap .resend": (_: Event, offer: HTMLElement) =>
      resendValidationEmail(this.sandbox, this.model.get("username") ?? "", offer),
  };

  override beforeRender(): void {
    // Overwrites what an earlier visit left in the model, so the form follows the address last
    // used for the log-in.
    this.model.set("username", cloudLogin.get("session.account.username"));
    super.beforeRender();
  }

  step(): Step<SetupEvent> {
    return {
      leave: "back",
      title: t("Reset Password"),
      body: this.form(this.formBuilder.build(["username"]), t("Reset Password")),
    };
  }

  /** The only link of this kind in this form's messages is "account from here". */
  protected override followLink(): void {
    this.send("signUp");
  }

  protected async submit(): Promise<void> {
    try {
      await this.sandbox.uiInterface.during(pleaseWait(), () => this.model.save(null, { isQuiet: true }));
    } catch (error) {
      await this.explain(error);
      return;
    }
    // The user may have left while the request was running. The dialog would then appear over
    // another step, and its BACK would move setup from there.
    if (this.isOpen) showPasswordResetEmailSent(this.sandbox, () => this.send("BACK"));
  }
}
