/*
 * Takes an email address and a password, creates a cloud account and then signs in with the same
 * pair. send() creates the account under a spinner, #welcome() tells the user to validate it, and
 * #signIn() starts only when that dialog is confirmed. The form's values live in the signUp model,
 * which beforeRender() fills with a blank account.
 */
import { html } from "lit-html";
import type { UserCredentials } from "../../../extensions/connectivity/credentials";
import { cloudLogin, signUp } from "../../../extensions/models/account";
import { globalEvent } from "../../../runtime/globalEvent";
import { navigate } from "../../../runtime/navigate";
import { markup, t } from "../../../runtime/text/translate";
import { getCurrentLanguage, getUrlForPrivacyPolicy } from "../../../shared/sharedFunctions/webPages";
import { FormPage } from "./formPage";
import { tellAtSignIn } from "./lastFailure";

/** Creates an account, and signs in with it. */
export class SignupView extends FormPage<typeof signUp> {
  override viewName = "signup";
  override headerText = "Create an account";
  override restart = true;
  override model = signUp;

  override events = {
    "tap .btnSubmit": () => this.submit(),
    "tap .privacy": () => this.sandbox.util.inAppBrowser.open(getUrlForPrivacyPolicy()),
  };

  override beforeRender(): void {
    globalEvent.emit("notifications.confirmOrTriggerInit");
    // "en-US" gives "en" and "US"; a plain "en" leaves the country as an empty string.
    const [language = "", country = ""] = getCurrentLanguage().split("-");
    const preferences = { locale: { language, country } };
    // The form asks for no names, and the cloud wants some.
    const account = { username: "", password: "", firstName: "-", lastName: "-", preferences };
    // Replaces the whole account, so a new rendering starts without the address, password or
    // refusal of an earlier one.
    this.model.set({ account });
    this.model.errorHandler.clear();
    super.beforeRender();
  }

  override content() {
    return html`
      <p class="subline">${t("Securely configure and monitor your Wi-Fi anywhere, anytime.")}</p>
      <form class="form">
        <div class="card">${this.formBuilder.build(["account.username", "account.password"])}</div>
        <button type="button" class="button primary btnSubmit">${t("Create Account")}</button>
      </form>
      <button type="button" class="button plain navigate">${t("Log in")}</button>
      <p class="footnote">
        ${t("We take your privacy seriously and only store your sign in information for authentication purposes. We do not monitor other personal information or router settings.")}
        <button type="button" class="link privacy">${t("See our privacy policy")}</button>
      </p>
    `;
  }

  /** Every way on from here leads to the sign-in. */
  protected override followLink(): void {
    this.formBuilder.clearValidation();
    const { username } = this.model.get("account");
    // Carries the typed address over to the sign-in form. An empty field leaves alone whatever
    // address is already there.
    if (username) cloudLogin.set("session.account.username", username);
    super.followLink("vantrel_login/login2", { loginType: "cloud" });
  }

  protected async send(): Promise<void> {
    const { uiInterface } = this.sandbox;
    // Read before the request, so the later sign-in uses this pair even if the model changes while
    // the account is being created.
    const { username, password } = this.model.get("account");
    const texts = { title: t("Securely creating account..."), classes: { main: "SecurelyLoginSpinner" } };
    try {
      await uiInterface.during(texts, () => this.model.createAccount());
      this.#welcome({ username, password });
    } catch (failure) {
      this.explain(failure);
    }
  }

  /**
   * Returns as soon as the dialog is open, so send() is over before the user taps Next. The
   * account travels on in the callback.
   */
  #welcome(account: UserCredentials): void {
    new this.sandbox.dialog.Wait({
      type: "pageDialog",
      classes: { popupType: "success" },
      title: account.username,
      message: markup(
        'Check your email to validate your account. <br><br><div class="spam">We sent you a welcome email with a link to validate your Vantrel Skylane account. In the meantime, you have temporary access for 48 hours so you can check things out. <br><br> If you don’t see an email from Vantrel, check your Junk or Spam folders.</div>',
      ),
    })
      .open()
      .finish({ buttonLabels: { confirm: t("Next") }, confirmCallback: () => void this.#signIn(account) });
  }

  /**
   * Nobody waits for this promise, so it has to deal with its own failures; the catch in send()
   * does not reach them.
   */
  async #signIn(account: UserCredentials): Promise<void> {
    const { authentication, connectivity, uiInterface } = this.sandbox;
    const { networkId } = connectivity.getCredentials();
    try {
      await authentication.cloudStartup({ ...account, networkId }, true);
    } catch (failure) {
      // The account exists by now, so a failure leads on to a sign-in screen and not back to the
      // form. The failure is both noted through tellAtSignIn() and passed along as an option.
      uiInterface.hideSpinner();
      tellAtSignIn(failure);
      navigate("vantrel_login/nodesLogin", { errorResponse: failure });
    }
  }
}
