/*
 * Signs in to an existing cloud account during setup and sends DONE once that has worked. submit
 * runs the cloud login and passes a failure to #react, which starts the code flow or has the
 * failure shown in the form. The last failure is kept in #failure, and step reads it to choose the
 * hints around the form, so submit and #react draw the page again after changing it.
 */
import { html, nothing } from "lit-html";
import { verdictOn } from "../../../../extensions/authentication/verdict";
import { cloudLogin } from "../../../../extensions/models/account";
import { session } from "../../../../runtime/store";
import { markup, t, text } from "../../../../runtime/text/translate";
import type { SetupEvent } from "../../../../shared/machines/setup/events";
import { setupMachine } from "../../../../shared/machines/setupMachine";
import {
  resendValidationEmail,
  sendPasswordResetEmail,
  showPasswordResetEmailSent,
} from "../../../../shared/sharedFunctions/accountEmails";
import { passwordTip } from "../../../../shared/sharedFunctions/passwordMessages";
import { getUrlForKbByArticle } from "../../../../shared/sharedFunctions/webPages";
import { linked, type Step } from "../../../../shared/stepLayout";
import { type Failure, failureOf } from "../../../../vrex-js/failure";
import { pleaseWait } from "../dialogs";
import { SetupForm, somethingWentWrong } from "../setupForm";
import { noteSignedIn, signInSpinner } from "./signedIn";

const username = "session.account.username";
const password = "session.account.password";

/**
 * Each of these error codes adds the password tip below the form.
 */
const wrongPassword = ["INVALID_ACCOUNT_CREDENTIALS", "invalid_credentials", "ErrorUnauthorized"];

/** Signs in to the account that the new network is to join. */
export class Login extends SetupForm<typeof cloudLogin> {
  override model = cloudLogin;
  /** Why the last attempt failed */
  #failure: Failure | undefined;
  /**
   * Ends the wait for a sign-in by code that an earlier attempt has begun.
   */
  #stopWaiting: (() => void) | undefined;

  protected override readonly links = {
    "tap .lockedOut": () => this.send("FORGOTPASSWORD"),
    "tap .learnMore": () => this.sandbox.util.inAppBrowser.open(getUrlForKbByArticle(317063)),
    "tap .weakPassword": () => this.#sendPasswordReset(),
    "tap .resend": (_: Event, offer: HTMLElement) =>
      resendValidationEmail(this.sandbox, this.model.get(username), offer),
  };

  override beforeRender(): void {
    const stored = this.sandbox.connectivity.getCredentials();
    // The address that was typed last, here or on the sign-up: a mistyped account may be stored.
    const name = this.model.get(username) || (stored.username ?? "");
    this.model.set(username, name);
    // A stored password is filled in only for the address it was stored with. If one address is
    // stored and another was typed since, the field starts empty.
    this.model.set(password, (name === stored.username && stored.password) || "");
    this.#failure = undefined;
    super.beforeRender();
  }

  step(): Step<SetupEvent> {
    const fields = this.formBuilder.build([username, password], {
      [username]: { label: text("Email Address") },
      [password]: { label: text("Password") },
    });
    const forgot = html`
      <button type="button" class="link" data-event="FORGOTPASSWORD">${t("Forgot password?")}</button>
    `;
    return {
      leave: "back",
      title: t("Log In"),
      body: html`
        ${this.#failure?.kind === "unexpected" ? html`<p class="problem" role="alert">${t("Invalid username and password")}</p>` : nothing}
        ${this.form(fields, t("Log in"), forgot)}
        ${wrongPassword.includes(this.#failure?.error ?? "") ? passwordTip() : nothing}
        <p class="otherWay">${linked("CREATEACCOUNT", markup("New here? <a>Create account</a>"))}</p>
        <button class="button plain" data-event="ADMINLOGIN">${t("Skip for now")}</button>
      `,
    };
  }

  protected async submit(): Promise<void> {
    const { authentication, uiInterface } = this.sandbox;
    // Cleared and redrawn before the request, so that the hint about the last attempt is gone
    // while the new one runs.
    this.#failure = undefined;
    this.update();
    try {
      await uiInterface.during(signInSpinner(), () => authentication.cloudLogin({}, true));
    } catch (error) {
      await this.#react(failureOf(error));
      return;
    }
    noteSignedIn(this.sandbox);
    this.send("DONE");
  }

  async #react(failure: Failure): Promise<void> {
    // The answer may come after the user has left this step, and must then neither start the code
    // flow nor change the form.
    if (!this.isOpen) return;
    if (verdictOn(failure) === "needsCode") {
      // Somebody who leaves the code screen and logs in again comes through here twice. Without
      // this, both listeners would answer one sign-in and DONE would be sent twice.
      this.#stopWaiting?.();
      // Set up before the code flow starts, so that the event cannot be missed. In this case DONE
      // comes from here and not from submit.
      this.#stopWaiting = setupMachine.event.once("signedInWithCode", () => this.send("DONE"));
      session.set("hasTwoStepVerification", true);
      this.options.machine.event.emit("pauseSetup");
      await this.sandbox.uiInterface.during(signInSpinner(), this.sandbox.twoStepVerification.startOtpFlow);
      return;
    }
    // An unexpected failure is not explained by the form's own messages: step shows the general
    // line about username and password for it. The failure is kept in either case, because the
    // password tip depends on its error code.
    if (failure.kind !== "unexpected") await this.explain(failure);
    this.#failure = failure;
    this.update();
  }

  async #sendPasswordReset(): Promise<void> {
    try {
      await this.sandbox.uiInterface.during(pleaseWait(), () =>
        sendPasswordResetEmail(this.model.get(username)),
      );
    } catch {
      // Uses the form's own error display, so the message appears where the other problems of this
      // form do.
      this.model.errorHandler.receive({ error: somethingWentWrong });
      return;
    }
    // The complaint about the old password is withdrawn once the mail is on its way. After a
    // failed request it stays.
    this.#failure = undefined;
    this.model.errorHandler.clear();
    showPasswordResetEmailSent(this.sandbox);
  }
}
