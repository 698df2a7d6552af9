/*
 * Asks for the one-time code, exchanges it for tokens and finishes the sign-in. #submit() checks
 * the code locally and sends it, #signIn() stores the credentials and then either returns to a
 * waiting setup or looks for a network, and #explain() turns a refusal into a message, a fresh
 * start or a cancel. What the user has entered is kept in private fields, and #say() redraws the
 * screen from them.
 */
import { html } from "lit-html";
import { codeGrant, type TokenAnswer } from "../../../extensions/authentication/contract";
import { cloudLogin } from "../../../extensions/models/account";
import { codeField } from "../../../extensions/twoStepVerification/codeField";
import { errorMessages, isOtpValueValid } from "../../../extensions/twoStepVerification/codes";
import type { CodeMethod } from "../../../extensions/twoStepVerification/twoStepVerification";
import type { Spinner } from "../../../extensions/uiInterface";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { pressBack } from "../../../runtime/backButton";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { local, session } from "../../../runtime/store";
import { markup, t } from "../../../runtime/text/translate";
import { setupMachine } from "../../../shared/machines/setupMachine";
import { type FailureFields, failureOf } from "../../../vrex-js/failure";
import { goToNetwork } from "./goToNetwork";
import { targetOf } from "./twoSVChooseDeliveryMethod";

/** Set while a setup waits for this sign-in */
const ofSetup = "hasTwoStepVerification";

/** Takes the code that the cloud has sent, and completes the sign-in with it. */
export class TwoSVEnterVerificationCodeView extends PageBaseView<
  OptionsOf<"vantrel_login/twoSVEnterVerificationCode">
> {
  override viewName = "twoSVEnterVerificationCode";
  override shouldReinitialize = "forward" as const;
  #code = "";
  #error = "";
  #remembers = false;
  /**
   * Held from the request until a refusal has been dealt with, so a second tap on Continue does
   * nothing meanwhile.
   */
  #isSending = false;

  override events = {
    "input .code .field input": (_: Event, element: HTMLElement) => {
      this.#code = (element as HTMLInputElement).value;
      // Typing removes the old error. The code has to be stored first, because the redraw fills
      // the field from #code.
      this.#say("");
    },
    "change .remember": (_: Event, element: HTMLElement) => {
      this.#remembers = (element as HTMLInputElement).checked;
    },
    "tap .btnSubmit": () => this.#submit(),
    "tap .resend": () => this.#resend(),
    "tap .cancelSignIn": () => this.#cancel(),
  };

  get #method(): CodeMethod {
    return this.options.currentMethod ?? "email";
  }

  /**
   * Clears the fields directly and not through #say(), which would ask for a redraw before this
   * rendering.
   */
  override beforeRender(): void {
    this.#code = "";
    this.#error = "";
    this.#remembers = false;
    const { sending } = this.options;
    // The code may still be on its way when this screen opens. If the screen has since been given
    // another sending, the failure of the earlier one is ignored.
    sending?.catch(() => sending === this.options.sending && this.#say(errorMessages().unexpectedOtpError));
  }

  /** The user has left the app to read the code; what is chosen stays. */
  override onResume(): void {}

  override content() {
    // The address or number keeps its own reading direction inside a right-to-left sentence.
    const target = html`<bdi>${targetOf(this.#method)}</bdi>`;
    return html`
      <h1 class="claim">${t("Enter Verification Code")}</h1>
      <p class="subline">
        ${
          this.#method === "sms"
            ? markup(
                "Your one-time verification code has been sent to your phone number ending in {lastFourDigits}. You should receive it within a minute.",
                { lastFourDigits: target },
              )
            : markup(
                "Your one-time verification code has been sent to your email address at {email}. You should receive it within a minute.",
                { email: target },
              )
        }
      </p>
      <p class="subline">${t("For your protection, this code will expire in 15 minutes.")}</p>
      <form class="form">
        <div class="card code">
          ${codeField({
            id: `${this.cid}-code`,
            value: this.#code,
            error: this.#error,
          })}
          <label class="row">
            <input type="checkbox" class="remember" ?checked=${this.#remembers} />
            <span class="text">${t("Remember this device for 30 days")}</span>
          </label>
        </div>
        <button type="button" class="link resend">${t("Resend verification code")}</button>
        <button type="button" class="button primary btnSubmit">${t("Continue")}</button>
      </form>
      <button type="button" class="button plain cancelSignIn">${t("Cancel")}</button>
    `;
  }

  /** The phone offers the code above its keyboard as soon as it arrives. */
  override afterTransition(): void {
    // The code field comes before the checkbox in the markup, so the first input is the one to
    // type in.
    this.$("input")?.focus();
  }

  #say(error: string): void {
    this.#error = error;
    this.update();
  }

  async #submit(): Promise<void> {
    const { authentication, twoStepVerification, uiInterface } = this.sandbox;
    if (this.#isSending) return;
    // A malformed code is turned down here without a request, and before #isSending is set, so the
    // next tap works at once.
    if (!isOtpValueValid(this.#code)) {
      this.#say(errorMessages().invalidOtpError);
      return;
    }
    this.#say("");
    this.#isSending = true;
    try {
      // The sign-in runs under the same spinner as the exchange, so a failure in #signIn() also
      // ends up in the catch below.
      await uiInterface.during(t("Please wait..."), async (spinner) => {
        const answer = await authentication.oauthToken({
          grantType: codeGrant,
          verification_token: twoStepVerification.getVerificationToken(),
          otp: this.#code,
          remember_user_agent: this.#remembers,
        });
        await this.#signIn(answer, spinner);
      });
    } catch (failure) {
      // What is asked about a refused code belongs to this screen.
      if (this.isOpen) await this.#explain(failureOf(failure));
    } finally {
      // Runs after success, refusal and failure alike; without it the Continue button would stay
      // dead after the first attempt.
      this.#isSending = false;
    }
  }

  async #signIn(answer: TokenAnswer, spinner: Spinner): Promise<void> {
    const { authentication, connectivity, twoStepVerification } = this.sandbox;
    const username = cloudLogin.get("session.account.username");
    const known = connectivity.getCredentials();
    // The network of another account is none of this one's.
    await authentication.setCloudCredentials(known.username === username ? known : { username }, answer);
    // The cloud may leave out either value, and a device is remembered only when both are there.
    // Without the checkbox, settings stored earlier for this user are deleted.
    const { user_agent_id, secret } = answer;
    if (!this.#remembers) await twoStepVerification.deleteTwoSVOauthSettings(username);
    else if (user_agent_id && secret) {
      await twoStepVerification.addTwoSVOauthSettings({ username, user_agent_id, secret });
    }
    // A setup that was given up has left its mark.
    const isOfSetup = session.get(ofSetup) !== null && connectivity.isSetup;
    // Removed whether or not a setup is running, but only after it has been read above, so that it
    // counts for one sign-in only.
    session.remove(ofSetup);
    if (isOfSetup) {
      this.#returnToSetup();
      return;
    }
    spinner.update(t("Looking for routers on your network..."));
    await goToNetwork(this.sandbox);
  }

  /**
   * This way skips goToNetwork(). Both flags are set before the event goes out, so that its
   * listeners already find the user signed in.
   */
  #returnToSetup(): void {
    const { authentication, connectivity } = this.sandbox;
    local.remove("setup:noLogin");
    authentication.loggedIn = true;
    connectivity.loggedIn = true;
    setupMachine.event.emit("signedInWithCode");
  }

  /**
   * The handler may put a question to the user first, and its outcome decides what happens here.
   * An outcome other than these four leaves the screen as it is.
   */
  async #explain(failure: FailureFields): Promise<void> {
    const { twoStepVerification } = this.sandbox;
    const { invalidOtpError, unexpectedOtpError } = errorMessages();
    const outcome = await twoStepVerification.handleOtpCloudValidationErrors(failure, this.#method);
    if (outcome === "Invalid Code") this.#say(invalidOtpError);
    else if (outcome === "Unknown Error") this.#say(unexpectedOtpError);
    else if (outcome === "resent") this.#startOver();
    else if (outcome === "cancelled") this.#cancel();
  }

  /**
   * If no new code was sent, the typed one stays in the field. A failed request shows the general
   * error and keeps the typed code as well.
   */
  #resend(): void {
    this.sandbox.twoStepVerification.showResendCodePopup(this.#method).then(
      (isSent) => isSent && this.#startOver(),
      () => this.#say(errorMessages().unexpectedOtpError),
    );
  }

  /** The code that was typed is over. */
  #startOver(): void {
    // Emptied before #say(), whose redraw then shows the blank field and takes away the error.
    this.#code = "";
    this.#say("");
  }

  /** Back to where the sign-in began, past the choice of how the code travels */
  #cancel(): void {
    // Both steps have to come before pressBack(): with the choice screen still in the history,
    // going back could stop there.
    this.sandbox.history.remove("vantrel_login/twoSVChooseDeliveryMethod");
    this.backButtonPath = undefined;
    pressBack();
  }
}
