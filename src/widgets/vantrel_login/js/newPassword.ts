import { html } from "lit-html";
import type {
  adminPasswordModel,
  nodeAdminPasswordModel,
} from "../../../extensions/models/adminPasswordModels";
import { FormBuilder } from "../../../extensions/ui/forms/formBuilder";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { globalEvent } from "../../../runtime/globalEvent";
import { t, text } from "../../../runtime/text/translate";

const heraldPause = 1500;

/** A new admin password for the router, with which the app then signs in. */
export abstract class NewPasswordView extends PageBaseView<
  object,
  typeof adminPasswordModel | typeof nodeAdminPasswordModel
> {
  override headerText = "Reset router password";
  override restart = true;
  declare formBuilder: FormBuilder;
  #isSending = false;

  override events = { "tap .btnSubmit": () => this.changePassword() };

  /** Saves the password, and goes on from there. */
  protected abstract save(): Promise<void>;
  protected abstract hasHint(): boolean;

  override beforeRender(): void {
    this.formBuilder = new FormBuilder(this, { editOnly: true });
  }

  override content() {
    return html`
      <p class="lead">
        ${t("Log in when connected to your home WiFi. Works even if you have no internet service or our servers are updating.")}
      </p>
      <form class="form">
        <div class="card">
          ${this.formBuilder.build(["adminPassword", ...(this.hasHint() ? ["passwordHint"] : [])], {
            adminPassword: {
              edit: { label: text("New Password"), placeholder: text("Enter new password") },
              kind: "password",
              autocomplete: "new-password",
              maxlength: 64,
            },
            passwordHint: {
              edit: {
                label: text("Password Hint (optional)"),
                placeholder: text("Enter password hint (optional)"),
              },
              kind: "lines",
            },
          })}
        </div>
        <button type="button" class="button primary btnSubmit">${t("Submit")}</button>
      </form>
    `;
  }

  async changePassword(): Promise<void> {
    const { uiInterface } = this.sandbox;
    if (this.#isSending) return;
    const errors = this.formBuilder.validate();
    if (errors) {
      this.formBuilder.showErrors(errors);
      return;
    }
    this.#isSending = true;
    uiInterface.showSpinner(t("Applying Changes"));
    try {
      await this.save();
    } finally {
      this.#isSending = false;
      uiInterface.hideSpinner();
    }
  }

  /** The new password opens the router, and the dashboard says that it has changed. */
  protected async signIn(): Promise<void> {
    const { connectivity, authentication } = this.sandbox;
    const adminPassword = String(this.model.getAt("adminPassword"));
    await connectivity.setCredentials({ adminPassword });
    await authentication.localStartup({ loginType: "local", adminPassword });
    const { radioCollection } = await import("../../../extensions/models/wireless");
    await radioCollection.fetch({ isQuiet: true });
    setTimeout(() => globalEvent.emit("heralds:changeAdminPassword"), heraldPause);
  }

  protected noteSetByUser(): void {
    const router = this.sandbox.discoveredRouters.getLocal();
    if (router) router.info.isAdminPasswordSetByUser = true;
  }
}
