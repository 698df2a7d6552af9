import { html, nothing } from "lit-html";
import { forForm } from "../../../extensions/authentication/cloudFailures";
import { isPasswordRequirementError } from "../../../extensions/authentication/passwordRequirement";
import { leadsToSetup } from "../../../extensions/authentication/unconfigured";
import { verdictOn } from "../../../extensions/authentication/verdict";
import { cloudLogin } from "../../../extensions/models/account";
import { checkAdminPasswordModel } from "../../../extensions/models/coreModel";
import { FormBuilder } from "../../../extensions/ui/forms/formBuilder";
import { globalEvent } from "../../../runtime/globalEvent";
import { navigate } from "../../../runtime/navigate";
import { session } from "../../../runtime/store";
import { t, text } from "../../../runtime/text/translate";
import {
  resendValidationEmail,
  sendPasswordResetEmail,
  showPasswordResetEmailSent,
} from "../../../shared/sharedFunctions/accountEmails";
import { passwordTip } from "../../../shared/sharedFunctions/passwordMessages";
import { getUrlForKbByArticle } from "../../../shared/sharedFunctions/webPages";
import { type FailureFields, failureOf } from "../../../vrex-js/failure";
import { forgetLastFailure, lastFailure } from "./lastFailure";
import { Pane } from "./pane";

const username = "session.account.username";
const password = "session.account.password";

/** Signs in with the account. */
export class CloudLoginView extends Pane {
  readonly model = cloudLogin;
  declare formBuilder: FormBuilder<typeof cloudLogin>;
  /** The cloud takes the password no more: only a new one helps. */
  #isOutdated = false;

  override events = {
    "tap .btnSubmit": () => this.submit(),
    "tap .resetPassword, .lockedOut": () => navigate("vantrel_login/forgotPassword"),
    "tap .learnMore": () => this.sandbox.util.inAppBrowser.open(getUrlForKbByArticle(317063)),
    "tap .weakPassword": () => this.sendPasswordReset(),
    "tap .resend": (_: Event, offer: HTMLElement) =>
      resendValidationEmail(this.sandbox, this.model.get(username), offer),
  };

  protected createForm(): FormBuilder {
    // After a restart that a failed sign-in has led to, only the form is empty.
    const { username: name = "" } = this.sandbox.connectivity.getCredentials();
    if (!this.model.get(username)) this.model.set(username, name);
    return new FormBuilder(this, { editOnly: true });
  }

  override initialize(options: Parameters<Pane["initialize"]>[0]): void {
    super.initialize(options);
    globalEvent.emit("finishStartup");
    if (session.get("startSetupFromDashboard") !== null) {
      session.remove("startSetupFromDashboard");
      void this.submit();
    }
  }

  override template() {
    return html`
      <form class="form">
        <div class="card">
          ${this.formBuilder.build([username, password], {
            [username]: {
              label: text("Email Address"),
              placeholder: text("Enter email address"),
            },
            [password]: {
              label: text("Password"),
              placeholder: text("Enter password"),
            },
          })}
        </div>
        <button type="button" class="link resetPassword">${t("Reset password")}</button>
        <button type="button" class="button primary btnSubmit" ?disabled=${this.#isOutdated}>${t("Log in")}</button>
        ${this.showsTip ? passwordTip() : nothing}
      </form>
      <button type="button" class="button plain navigate" data-view="signup">${t("Create an account")}</button>
    `;
  }

  override afterOpen(): void {
    super.afterOpen();
    globalEvent.emit("menu:off");
    const { connectivity, discoveredRouters } = this.sandbox;
    globalEvent.on("endDiscovery", this.#goesToSetup, this);
    if (this.#goesToSetup()) return;
    if (!discoveredRouters.getLocal()) void discoveredRouters.search();
    connectivity.checkConnection();
    setTimeout(() => this.#showLastFailure());
    connectivity.hasCustomDNSSettings().catch(() => {});
  }

  override afterClose(): void {
    super.afterClose();
    globalEvent.off("endDiscovery", this.#goesToSetup);
    this.#isOutdated = false;
  }

  /** A new router beside the home's own must not keep its owner out. */
  readonly #goesToSetup = (): boolean => {
    const routers = this.sandbox.discoveredRouters.getAdminable();
    return !routers.some(({ service }) => service.isConfigured) && leadsToSetup(this.sandbox);
  };

  /** Why the app could not sign in by itself */
  #showLastFailure(): void {
    const failure = lastFailure();
    // A refusal of the router's own password is for the other tab.
    if (!failure || failure.loginType === "local") return;
    forgetLastFailure();
    // Going back must not lead to the dashboard of the sign-in that failed.
    this.sandbox.history.remove("vantrel_homescreen");
    // The code comes with the password, which nobody has refused.
    if (failure.error !== "mfa_required") this.#explain(failure);
  }

  override async submit(): Promise<void> {
    if (!this.#isOutdated) await super.submit();
  }

  protected async signIn(): Promise<void> {
    const { authentication, mintReport } = this.sandbox;
    const credentials = { username: this.model.get(username), password: this.model.get(password) };
    try {
      await authentication.cloudStartup(credentials);
    } catch (failure) {
      if (verdictOn(failure) === "needsCode") await this.sandbox.twoStepVerification.startOtpFlow();
      else this.#explain(failureOf(failure));
      return;
    }
    if (this.options.parent.isForNthNode) {
      mintReport.logEvent("Configured Nimbra Nth Node Login: Cloud");
      globalEvent.emit("nthNodeLogin");
    }
  }

  #explain(failure: FailureFields): void {
    this.#isOutdated = isPasswordRequirementError(failure);
    const { connectivity, uiInterface } = this.sandbox;
    // It may be the router's own password that has changed.
    if (connectivity.isNodesRouter && connectivity.getCredentials().loginType === "local") {
      checkAdminPasswordModel.clearAttributes();
    }
    uiInterface.hideSpinner();
    // The cloud has two spellings of it, and forms for a new password explain the other one differently.
    const named = this.#isOutdated ? { error: "password_complexity_error" } : forForm(failure);
    this.model.errorHandler.receive(named, undefined, { source: "loginFail" });
  }

  /** A mail with which the user chooses a new password */
  async sendPasswordReset(): Promise<void> {
    const { uiInterface } = this.sandbox;
    try {
      await uiInterface.during(t("Please wait..."), () => sendPasswordResetEmail(this.model.get(username)));
      this.#isOutdated = false;
      this.clearMessages();
      showPasswordResetEmailSent(this.sandbox);
    } catch {
      this.model.errorHandler.receive({ error: "PASSWORD_COMPLEXITY_ERROR" });
    }
  }
}
