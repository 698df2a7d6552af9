import { html } from "lit-html";
import { signUp } from "../../../../extensions/models/account";
import { markup, t } from "../../../../runtime/text/translate";
import type { SetupEvent } from "../../../../shared/machines/setup/events";
import { getCurrentLanguage } from "../../../../shared/sharedFunctions/webPages";
import { linked, type Step } from "../../../../shared/stepLayout";
import { SetupForm } from "../setupForm";
import { noteSignedIn, signInSpinner } from "./signedIn";

/** Creates the account that the new network is to join, and signs in with it. */
export class SignUp extends SetupForm<typeof signUp> {
  override model = signUp;

  override beforeRender(): void {
    const [language = "", country = ""] = getCurrentLanguage().split("-");
    const preferences = { locale: { language, country } };
    // The form asks for no names, and the cloud wants some.
    this.model.set({ account: { username: "", password: "", firstName: "-", lastName: "-", preferences } });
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
    this.send("LOGIN");
  }

  protected submit(): Promise<void> {
    return this.sandbox.uiInterface.during(signInSpinner(), async () => {
      // The answer brings the account as the cloud has it: without its password.
      const { username, password } = this.model.get("account");
      try {
        await this.model.save(null, { isQuiet: true });
        await this.#signIn(username, password);
      } catch (error) {
        await this.explain(error);
        return;
      }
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
