import check from "icon:check";
import { render, type TemplateResult } from "lit-html";
import { forgotPassword, resendVerification } from "../../extensions/models/account";
import { icon } from "../../partials/icon";
import type { Sandbox } from "../../runtime/sandbox";
import { markup, t } from "../../runtime/text/translate";
import "./accountEmails.css";

/** Has the cloud send instructions for a new password. Rejects with the messages when the address is none. */
export async function sendPasswordResetEmail(email: string): Promise<void> {
  await forgotPassword.save({ username: email }, { isQuiet: true });
}

export function showPasswordResetEmailSent(sandbox: Sandbox, confirmCallback?: () => void): void {
  showResetNotice(
    sandbox,
    markup(
      "Check your e-mail, we just sent you instructions to reset your password.<br><br><div class='spam'>If you didn't see an email from Vantrel in your inbox, check your Junk or Spam folders.</div>",
    ),
    confirmCallback,
  );
}

/** The same for screens with words of their own */
export function showResetNotice(
  { dialog }: Sandbox,
  message: TemplateResult,
  confirmCallback = () => {},
): void {
  new dialog.Wait({ title: t("Password Reset"), message })
    .open()
    .finish({ buttonLabels: { confirm: t("Close") }, confirmCallback, autoClose: 1_000_000 });
}

/** Has the cloud ask once more whether the address is right. `offer` is what was tapped; a check mark takes its place. */
export async function resendValidationEmail(
  { uiInterface, dialog }: Sandbox,
  username: string,
  offer: HTMLElement,
): Promise<void> {
  const parameters = [{ parameter: { name: "username", value: username } }];
  try {
    await uiInterface.during("", () => resendVerification.save("verification.parameters", parameters));
    const sent = document.createElement("span");
    sent.className = "emailSent";
    render(icon(check, { label: t("Sent") }), sent);
    offer.after(sent);
    offer.hidden = true;
  } catch {
    // The model stays silent, as for all verifications. The offer still stands.
    void dialog.alert({
      message: t("Something went wrong. Please try again"),
      buttonLabels: { cancel: t("OK") },
    });
  }
}
