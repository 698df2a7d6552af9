/*
 * Draws the form for a new router password and carries it from the submit to a local sign-in. A
 * subclass supplies the write and says whether a hint can be kept; `send` gives that write to
 * `checkedWrite` together with a read-back that tries the password on the router. Once the write
 * is through, `goOn` signs in with the password that stands in the model. The router comes from
 * the shared `recovery` record, which is read anew at each use.
 */
import { html } from "lit-html";
import { opensRouter } from "../../../extensions/discoveredRouters/opensRouter";
import type {
  adminPasswordModel,
  nodeAdminPasswordModel,
} from "../../../extensions/models/adminPasswordModels";
import { isUnanswered } from "../../../extensions/models/requests";
import { cannotTell, checkedWrite } from "../../../extensions/saving/checkedWrite";
import { globalEvent } from "../../../runtime/globalEvent";
import { t, text } from "../../../runtime/text/translate";
import { failureOf } from "../../../vrex-js/failure";
import { FormPage } from "./formPage";
import { recovery } from "./recovery";

/** Until the dashboard listens */
const heraldPause = 1500;

/** A new admin password for the router, with which the app then signs in. */
export abstract class NewPasswordView extends FormPage<
  typeof adminPasswordModel | typeof nodeAdminPasswordModel
> {
  override headerText = "Reset router password";
  override restart = true;

  /** Gives the router the password. */
  protected abstract save(): Promise<void>;
  protected abstract hasHint(): boolean;

  override content() {
    return html`
      <p class="subline">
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

  protected get password(): string {
    return String(this.model.getAt("adminPassword"));
  }

  /**
   * The proof of a write is that the router opens with the password now in the form, so the model
   * must not change while `send` is running.
   */
  protected readBack(): Promise<boolean> {
    return opensRouter(recovery.router, this.password);
  }

  protected async send(): Promise<void> {
    const { uiInterface } = this.sandbox;
    const write = { save: () => this.save(), readBack: () => this.readBack() };
    // Tells a failed write from a failed sign-in after it: `goOn` may go unanswered too, but by
    // then the password is known to be saved.
    let isSaved = false;
    try {
      await uiInterface.during(t("Applying Changes"), () => checkedWrite(write));
      isSaved = true;
      const { router } = recovery;
      // Brings the record in memory into line with the write, without asking the router again.
      if (router) router.info.isAdminPasswordSetByUser = true;
      await this.goOn();
    } catch (failure) {
      uiInterface.hideSpinner();
      if (!isSaved && isUnanswered(failure)) return this.showFailMsg(cannotTell());
      // Whatever it was: the user can only try again.
      const unexpected = { ...failureOf(failure), result: "ErrorInvalidAdminPassword" };
      // The result is set after the spread and so replaces the failure's own, also when only the
      // sign-in failed.
      this.model.errorHandler.receive(unexpected);
    }
  }

  /** The new password opens the router, and the dashboard says that it has changed. */
  protected async goOn(): Promise<void> {
    const adminPassword = this.password;
    const serialNumber = recovery.router?.info.serialNumber;
    await this.sandbox.authentication.localStartup({ loginType: "local", adminPassword, serialNumber });
    // Runs 1.5 seconds after the sign-in has succeeded; if that rejects, no event is sent.
    setTimeout(() => globalEvent.emit("heralds:changeAdminPassword"), heraldPause);
  }
}
