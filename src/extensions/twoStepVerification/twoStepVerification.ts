import type { Application } from "../../runtime/application";
import type { Sandbox } from "../../runtime/sandbox";
import type { FailureFields } from "../../vrex-js/failure";
import type { RememberedDevice } from "./devices";

declare module "../../runtime/sandbox" {
  interface Sandbox {
    twoStepVerification: TwoStepVerification;
  }
}

/** How a one-time code travels */
export type CodeMethod = "email" | "sms";

/**
 * What became of a code that the cloud did not take. A popup has dealt with the last two: the screen has no more to
 * say, and on "cancelled" leaves the code alone.
 */
export type RefusedCode =
  /** The method that it was to switch on is on already. */
  | "accepted"
  /** To be told with `errorMessages().invalidOtpError` */
  | "Invalid Code"
  /** To be told with `errorMessages().unexpectedOtpError` */
  | "Unknown Error"
  /** A new code is on its way. */
  | "resent"
  | "cancelled";

/**
 * The second factor of an account: a code of six digits that the cloud sends, and the phones that need none. The
 * face of it; the work comes with its first use.
 */
export class TwoStepVerification {
  readonly sandbox: Sandbox;
  /** The cloud has had too many wrong codes: it takes none any more for the current verification token. */
  isTooManyAttemptsError = false;

  constructor(sandbox: Sandbox) {
    this.sandbox = sandbox;
  }

  /** Sends a code, or lets the user choose how, and opens the screen for it. */
  readonly startOtpFlow = async (): Promise<void> => (await import("./flow")).startOtpFlow(this);

  /** Has the cloud send a code. */
  readonly startChallenge = async (method: CodeMethod = "email"): Promise<void> =>
    (await import("./challenge")).startChallenge(this, method);

  readonly handleOtpCloudValidationErrors = async (
    failure: FailureFields | undefined,
    method: CodeMethod,
  ): Promise<RefusedCode> => (await import("./popups")).handleOtpCloudValidationErrors(this, failure, method);

  /** True: a new code is on its way, and the user knows. False: the user did not want one. */
  readonly showResendCodePopup = async (method: CodeMethod): Promise<boolean> =>
    (await import("./popups")).showResendCodePopup(this, method);

  /** Asks whether to switch a delivery method of the account off, and does so. False: the user did not want to. */
  readonly showDisableMfaMethodPopup = async (method: { id: string }): Promise<boolean> =>
    (await import("./popups")).showDisableMfaMethodPopup(this, method);

  /** Switches a delivery method of the signed-in account on, with the code that went there. */
  readonly addMfaMethod = async (otp: string): Promise<unknown> =>
    (await import("./methods")).addMfaMethod(this, otp);

  readonly removeMfaMethod = async (id: string): Promise<void> =>
    (await import("./methods")).removeMfaMethod(id);

  /** The cloud's ticket to the second step, which every code goes with */
  readonly getVerificationToken = (): string =>
    this.sandbox.sharedModels.accountModel?.cloudLogin.get("verificationToken") ?? "";

  readonly setVerificationToken = (token: string): void =>
    void this.sandbox.sharedModels.accountModel?.cloudLogin.set("verificationToken", token);

  /** Of a user name; empty where the phone is not remembered */
  readonly getTwoSVOauthUserSettings = async (
    username: string | undefined,
  ): Promise<Partial<RememberedDevice>> => (await import("./devices")).find(this.sandbox, username);

  /** The account's next sign-ins on this phone need no code. Nothing is stored without all three fields. */
  readonly addTwoSVOauthSettings = async (
    settings: Partial<RememberedDevice & { username: string }>,
  ): Promise<void> => (await import("./devices")).add(this.sandbox, settings);

  /** Of the signed-in account when no user name is given */
  readonly deleteTwoSVOauthSettings = async (username?: string): Promise<void> =>
    (await import("./devices")).remove(this.sandbox, username);
}

export const twoStepVerification = {
  initialize(app: Application): void {
    app.sandbox.twoStepVerification = new TwoStepVerification(app.sandbox);
  },
};
