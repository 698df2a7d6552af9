import { html } from "lit-html";
import { cloudLogin, signUp } from "../../../../extensions/models/account";
import { markup, t } from "../../../../runtime/text/translate";
import type { SetupEvent } from "../../../../shared/machines/setup/events";
import { getCurrentLanguage } from "../../../../shared/sharedFunctions/webPages";
import { linked, type Step } from "../../../../shared/stepLayout";
import { SetupForm } from "../setupForm";
import { noteSignedIn, signInSpinner } from "./signedIn";

/** Creates the account that the new network is to join, and signs in with it. */
export class SignUp extends SetupForm<typeof signUp> {
  override model = signUp;
  /** The account that this form has created. When only its sign-in failed, the next try repeats just that. */
  #created: { username: string; password: string } | undefined;

  override beforeRender(): void {
    const [language = "", country = ""] = getCurrentLanguage().split("-");
    const preferences = { locale: { language, country } };
    // The form asks for no names, and the cloud wants some.
    this.model.set({ account: { username: "", password: "", firstName: "-", lastName: "-", preferences } });
    this.#created = undefined;
    super.beforeRender();
  }

  step(): Step<SetupEvent> {
    return {
      leave: "back",
      title: t("Create account"),
      body: html`
        ${this.form(this.formBuilder.build(["account.username", "account.password"]), t("Create account"))}
        <p class="otherWay">${linked("LOGIN", markup("Have an account? <a>Log in</a>"))}</p>
      `,
    };
  }

  /** The only link in this form's messages is "Log in here". */
  protected override followLink(): void {
    cloudLogin.set("session.account.username", this.model.get("account").username);
    this.send("LOGIN");
  }

  protected submit(): Promise<void> {
    return this.sandbox.uiInterface.during(signInSpinner(), async () => {
      const { username, password } = this.model.get("account");
      try {
        if (this.#created?.username !== username || this.#created.password !== password) {
          await this.model.createAccount();
          this.#created = { username, password };
        }
        await this.#signIn(username, password);
      } catch (error) {
        await this.explain(error);
        return;
      }
      this.#created = undefined;
      noteSignedIn(this.sandbox);
      this.send("ADDPHONE");
    });
  }

  async #signIn(username: string, password: string): Promise<void> {
    const { authentication, connectivity, nativeCommunicationsManager } = this.sandbox;
    const { networkId } = connectivity.getCredentials();
    const credentials = { adminPassword: "", username, password, networkId };
    await connectivity.setCredentials(credentials);
    nativeCommunicationsManager.sendInfoToNative({
      type: "signupCredentials",
      username,
      password,
      network: networkId,
    });
    await authentication.cloud(credentials);
  }
}
