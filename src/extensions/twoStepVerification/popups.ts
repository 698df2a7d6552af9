/*
 * Decides what follows when a code is refused or does not arrive, and asks before a delivery
 * method is turned off. A refusal is sorted by its error code: it either becomes a plain outcome
 * for the caller or leads to a dialog that offers a new code. Both offers of a code share one
 * path: ask, start a challenge, confirm. The service carries the state between calls, namely the
 * verification token and the flag for too many attempts.
 */
import { t } from "../../runtime/text/translate";
import type { FailureFields } from "../../vrex-js/failure";
import { removeNodePopupTemplate as baseTemplate } from "../ui/dialogs/removeNodePopupTemplate";
import { codeOf, tokenOf } from "./challenge";
import { forgetTicket } from "./ticket";
import type { CodeMethod, RefusedCode, TwoStepVerification } from "./twoStepVerification";

/** Offers a new code. True: it is on its way, and the user knows. */
async function offerCode(
  { sandbox: { dialog, uiInterface }, startChallenge }: TwoStepVerification,
  method: CodeMethod,
  { title, message, confirm, sent }: Record<"title" | "message" | "confirm" | "sent", string>,
): Promise<boolean> {
  const buttonLabels = { confirm, cancel: t("Cancel") };
  const isWanted = await dialog.alert({ title, message, buttonLabels, nodesPopup: true, baseTemplate });
  if (!isWanted) return false;
  // A failed challenge rejects here, so the confirmation below is shown only for a challenge that
  // went through.
  await uiInterface.during("", () => startChallenge(method));
  // Not awaited: the caller gets its answer while the notice is still open.
  void dialog.alert({ title: sent, buttonLabels: { cancel: t("Close") }, baseTemplate });
  return true;
}

export const showResendCodePopup = (service: TwoStepVerification, method: CodeMethod): Promise<boolean> =>
  offerCode(service, method, {
    title: t("Didn't receive a code?"),
    message: t("If you haven't received your code after one minute, resend it below."),
    confirm: t("Resend Code"),
    sent: t("Your code has been resent."),
  });

/** The code has expired, or the cloud has had too many wrong ones. */
async function offerNewCode(service: TwoStepVerification, method: CodeMethod): Promise<RefusedCode> {
  // Dropped before the user answers, so that after "Cancel" too the next sign-in finds no ticket
  // for the dead code.
  forgetTicket(service.sandbox);
  const message = service.isTooManyAttemptsError
    ? t("You've entered an incorrect code too many times. Request a new one below to continue.")
    : t("The code you entered has expired. Request a new one below to continue.");
  const texts = {
    title: t("Request a new verification code"),
    message,
    confirm: t("Send a New Code"),
    sent: t("Your new code has been sent."),
  };
  // A failed challenge becomes an outcome here, whereas `showResendCodePopup` lets it reach the
  // caller.
  return offerCode(service, method, texts).then(
    (isSent) => (isSent ? "resent" : "cancelled"),
    () => "Unknown Error",
  );
}

export async function handleOtpCloudValidationErrors(
  service: TwoStepVerification,
  failure: FailureFields | undefined,
  method: CodeMethod,
): Promise<RefusedCode> {
  const token = tokenOf(failure);
  switch (codeOf(failure)) {
    case "otp_retry_exceeded":
    case "EXCEED_MAX_RETRIES":
      service.isTooManyAttemptsError = true;
      // Stored before the dialog opens, so that a challenge started from there finds the newer
      // token in the service.
      if (token) service.setVerificationToken(token);
      return offerNewCode(service, method);
    case "INVALID_VERIFICATION_TOKEN":
    case "INVALID_VERIFICATION_EXPIRED":
    case "verification_token_expired":
      if (token) service.setVerificationToken(token);
      return offerNewCode(service, method);
    case "invalid_verification_token_or_otp":
    case "INCORRECT_OTP":
      // Once the flag is set, a wrong code brings the offer again, since typing another one for
      // the same token is no use.
      return service.isTooManyAttemptsError ? offerNewCode(service, method) : "Invalid Code";
    case "DUPLICATED_MFA_METHOD":
      return "accepted";
    default:
      return "Unknown Error";
  }
}

export async function showDisableMfaMethodPopup(
  { sandbox: { dialog, uiInterface }, removeMfaMethod }: TwoStepVerification,
  { id }: { id: string },
): Promise<boolean> {
  const isWanted = await dialog.alert({
    title: t("Are you sure you want to turn off this delivery method?"),
    message: t("You will need to reverify it if you decide to turn it on again later."),
    buttonLabels: { confirm: t("Turn off"), cancel: t("Cancel") },
    nodesPopup: true,
    baseTemplate,
  });
  // A failed removal rejects to the caller instead of answering true.
  if (isWanted) await uiInterface.during("", () => removeMfaMethod(id));
  return isWanted;
}
