/*
 * Maps the codes of refused cloud requests to a message and the place in the page where it
 * appears. The shared cloud errors are spread in first, so an entry here replaces a shared one
 * with the same code. Entries with the same wording refer to one constant, so a change to it
 * reaches several codes at once. Keys are case-sensitive: `password_complexity_error` asks for a
 * new password, while `PASSWORD_COMPLEXITY_ERROR` gives the general message.
 */
import { markupText } from "../../../runtime/text/translate";
import type { ErrorTable } from "../../errorHandler/errorTable";
import { sharedCloudErrors } from "../../errorHandler/sharedCloudErrors";

/**
 * `as const` keeps "before" a literal type when this is spread into an entry. Otherwise it would
 * widen to any string.
 */
const beforeForm = { element: ".form", attach: "before" } as const;

/**
 * Used for three codes, so that a form says the same whichever of them arrives. It doesn't tell
 * which of the two entries was wrong.
 */
const wrongPassword = {
  ...beforeForm,
  message: markupText(
    'The email address and password combination is incorrect. Try again or <span class="lockedOut">reset your password</span>.',
  ),
};
const somethingWentWrong = { ...beforeForm, message: markupText("Something went wrong. Please try again") };
/**
 * Shared by the lockout and the security lock, which look the same to the user.
 */
const locked = {
  ...beforeForm,
  message: markupText(
    'Your account was locked to protect you from unauthorized access. <span class="learnMore">Learn more</span><br/><br/><span class="lockedOut">Reset your password</span> to log back in.',
  ),
};

/**
 * What the forms of an account say when the cloud refuses. The sign-in also knows by it which refusals a form can
 * explain. A table of its own: a router's `ErrorUnauthorized` means another password.
 */
export const cloudLoginErrorConfig: ErrorTable = {
  ...sharedCloudErrors,
  APP_TIMEOUT: {
    ...beforeForm,
    message: markupText(
      "The cloud is taking too long to respond. Please check your internet connection and try again.",
    ),
  },
  INVALID_ACCOUNT_CREDENTIALS: wrongPassword,
  invalid_credentials: wrongPassword,
  ErrorUnauthorized: wrongPassword,
  INVALID_PARAMETER: {
    ...beforeForm,
    message: markupText("Oops, please specify a valid email address"),
  },
  INVALID_CURRENT_PASSWORD: {
    ...beforeForm,
    message: markupText("The password you entered is incorrect."),
  },
  ACCOUNT_PENDING: {
    ...beforeForm,
    message: markupText(
      'Your account has not been verified. Please check your email. <span class="resend">Resend email</span>',
    ),
  },
  ACCOUNT_DISABLED: {
    ...beforeForm,
    message: markupText("Your account has been disabled. Please contact customer support."),
  },
  ACCOUNT_LOCKED_OUT: locked,
  ACCOUNT_SECURITY_LOCK: locked,
  ACCOUNT_ALREADY_EXISTS: {
    element: '[class*="error-account.username"]',
    attach: "append",
    message: markupText('You already have an account. <span class="navigate">Log in here</span>.'),
  },
  MISSING_PARAMETER: { ...beforeForm, message: markupText("Invalid account information.") },
  ACCOUNT_NOT_FOUND: {
    ...beforeForm,
    message: markupText(
      'There is no account with this email. You can create your <span class="navigate" data-view="signup">account from here</span>.',
    ),
  },
  password_complexity_error: {
    ...beforeForm,
    message: markupText(
      "We've updated our password requirements to keep your account secure. Please <span class='weakPassword'>create a new one</span>.",
    ),
  },
  PASSWORD_COMPLEXITY_ERROR: somethingWentWrong,
  NO_ANSWER: somethingWentWrong,
};
