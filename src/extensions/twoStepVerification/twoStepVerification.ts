import type { Application } from "../../runtime/application";
import { Lazy } from "../../runtime/lazy";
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

const modules = {
  flow: new Lazy(() => import("./flow")),
  challenge: new Lazy(() => import("./challenge")),
  popups: new Lazy(() => import("./popups")),
  methods: new Lazy(() => import("./methods")),
  devices: new Lazy(() => import("./devices")),
};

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
  readonly startOtpFlow = (): Promise<void> => modules.flow.use(({ startOtpFlow }) => startOtpFlow(this));

  /** The same for a signed-in user whose next token takes a code. */
  readonly askForCode = (): Promise<void> => modules.flow.use(({ askForCode }) => askForCode(this));

  /** Has the cloud send a code. */
  readonly startChallenge = (method: CodeMethod = "email"): Promise<void> =>
    modules.challenge.use(({ startChallenge }) => startChallenge(this, method));

  readonly handleOtpCloudValidationErrors = (
    failure: FailureFields | undefined,
    method: CodeMethod,
  ): Promise<RefusedCode> =>
    modules.popups.use(({ handleOtpCloudValidationErrors }) =>
      handleOtpCloudValidationErrors(this, failure, method),
    );

  /** True: a new code is on its way, and the user knows. False: the user did not want one. */
  readonly showResendCodePopup = (method: CodeMethod): Promise<boolean> =>
    modules.popups.use(({ showResendCodePopup }) => showResendCodePopup(this, method));

  /** Asks whether to switch a delivery method of the account off, and does so. False: the user did not want to. */
  readonly showDisableMfaMethodPopup = (method: { id: string }): Promise<boolean> =>
    modules.popups.use(({ showDisableMfaMethodPopup }) => showDisableMfaMethodPopup(this, method));

  /** Switches a delivery method of the signed-in account on, with the code that went there. */
  readonly addMfaMethod = (otp: string): Promise<unknown> =>
    modules.methods.use(({ addMfaMethod }) => addMfaMethod(this, otp));

  readonly removeMfaMethod = (id: string): Promise<void> =>
    modules.methods.use(({ removeMfaMethod }) => removeMfaMethod(id));

  /** The cloud's ticket to the second step, which every code goes with */
  readonly getVerificationToken = (): string =>
    this.sandbox.sharedModels.accountModel?.cloudLogin.get("verificationToken") ?? "";

  readonly setVerificationToken = (token: string): void =>
    void this.sandbox.sharedModels.accountModel?.cloudLogin.set("verificationToken", token);

  /** Of a user name; empty where the phone is not remembered */
  readonly getTwoSVOauthUserSettings = (username: string | undefined): Promise<Partial<RememberedDevice>> =>
    modules.devices.use(({ find }) => find(this.sandbox, username));

  /** The account's next sign-ins on this phone need no code. Nothing is stored without all three fields. */
  readonly addTwoSVOauthSettings = (
    settings: Partial<RememberedDevice & { username: string }>,
  ): Promise<void> => modules.devices.use(({ add }) => add(this.sandbox, settings));

  /** Of the signed-in account when no user name is given */
  readonly deleteTwoSVOauthSettings = (username?: string): Promise<void> =>
    modules.devices.use(({ remove }) => remove(this.sandbox, username));
}

export const twoStepVerification = {
  initialize(app: Application): void {
    app.sandbox.twoStepVerification = new TwoStepVerification(app.sandbox);
  },
};
