import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { whileAccountChanges } from "../../../extensions/authentication/issuer";
import {
  accountManagementModel,
  passwordChangeModel,
  preferencesModel,
} from "../../../extensions/models/account/management";
import { phoneNumberModel } from "../../../extensions/models/account/phoneNumber";
import { refuseSave } from "../../../extensions/models/requests";
import { cannotTell, checkedWrite } from "../../../extensions/saving/checkedWrite";
import { runSave, type SaveResult } from "../../../extensions/saving/runSave";
import { SettingsPage } from "../../../extensions/views/settingsPage";
import { fact } from "../../../partials/fact";
import { readState } from "../../../partials/readState";
import { row } from "../../../partials/row";
import { t, text } from "../../../runtime/text/translate";
import { closeAccount } from "./closeAccount";
import { adminLogout } from "./logout";
import { changePassword, settlePasswordChange } from "./passwordChange";
import { hasPhoneNumber } from "./preferences";

const newPassword = "passwordChange.newPassword";
const bannerTime = 5000;
/** The cloud does not restart as a router does, so a lost answer is not waited out. */
const searchTime = 5000;

/** For an account that was made without names the cloud gives "-", or nothing. */
const hasNames = (): boolean =>
  accountManagementModel.isKnown &&
  (["account.firstName", "account.lastName"] as const).every(
    (name) => (accountManagementModel.get(name) || "-") !== "-",
  );

/** My Account: password, names, phone number, newsletter, and the ways out. */
export class MyAccount extends SettingsPage {
  override viewName = "accountManagementIndex";
  override headerText = "My Account";
  /** Logging out must work without the cloud. */
  protected override waitsForRead = false;
  readonly #password = this.draftOf(passwordChangeModel);
  readonly #preferences = this.draftOf(preferencesModel);
  readonly #account = this.draftOf(accountManagementModel);
  #hasReadFailed = false;
  /** A new password of which the phone does not know whether the cloud has it */
  #unsettledPassword: string | undefined;

  override events = {
    "change .newsletter input": (_: Event, input: HTMLElement) =>
      this.#preferences.set("preferences.newsletterOptIn", String((input as HTMLInputElement).checked)),
    "tap .phoneNumber": () => this.navigate("vantrel_account/twoSVEnterPhoneNumber", { isEditing: true }),
    "tap .logOut": () => adminLogout(this.sandbox),
    "tap .closeAccount": () => this.#closeAccount(),
  };

  override beforeRender(): void {
    this.#takeStoredPassword();
  }

  override afterOpen(): void {
    if (!phoneNumberModel.get("phoneNumberUpdated")) return;
    phoneNumberModel.set("phoneNumberUpdated", false);
    this.showConfirmationMsg(t("Phone number updated"));
    const timer = setTimeout(() => this.hideConfirmationMsg(), bannerTime);
    this.whenClosed(() => clearTimeout(timer));
  }

  override content() {
    const email = accountManagementModel.get("account.username") ?? this.#password.get("username");
    const phoneNumber = accountManagementModel.get("account.preferences.mobile.composedPhoneNumber");
    const twoStepState = preferencesModel.get("preferences.mfaEnabled") ? t("On") : t("Off");
    const hasNewsletter = String(this.#preferences.get("preferences.newsletterOptIn")) === "true";
    const isIncomplete = this.#hasReadFailed && !(preferencesModel.isKnown && accountManagementModel.isKnown);
    return html`
      <div class="card form">
        ${fact(t("Email"), email)}
        ${this.formOf(this.#password).build([newPassword], { [newPassword]: { label: text("Password") } })}
        ${hasNames() ? this.formOf(this.#account).build(["account.firstName", "account.lastName"]) : nothing}
        ${
          hasPhoneNumber()
            ? row({
                title: t("Mobile Phone Number"),
                subtitle: html`<bdi dir="ltr">${phoneNumber}</bdi>`,
                class: "phoneNumber",
                arrow: true,
              })
            : nothing
        }
      </div>
      ${isIncomplete ? readState(t("These settings could not be loaded."), () => this.fetch()) : nothing}
      <h2 class="sectionTitle">${t("Security")}</h2>
      <div class="card">
        ${row({
          title: t("2-Step Verification"),
          value: preferencesModel.isKnown ? twoStepState : "",
          view: "vantrel_account/twoStepVerification",
        })}
      </div>
      <h2 class="sectionTitle">${t("Marketing")}</h2>
      <div class="card">
        ${row({
          title: t("Newsletter"),
          subtitle: t("Be the first to know about exclusive deals & news."),
          class: "newsletter",
          control: html`<input class="switch" type="checkbox" role="switch" .checked=${live(hasNewsletter)} ?disabled=${!preferencesModel.isKnown} />`,
        })}
      </div>
      <button class="button logOut">${t("Log Out")}</button>
      <button class="button plain closeAccount">${t("Close Account")}</button>
    `;
  }

  protected override async read(): Promise<void> {
    this.#hasReadFailed = false;
    await accountManagementModel.loadPhoneNumberRules();
    const reads = await Promise.allSettled([preferencesModel.reread(), accountManagementModel.reread()]);
    this.#hasReadFailed = reads.some(({ status }) => status === "rejected");
    if (!hasPhoneNumber()) return;
    // The account's model formats the number, and its own read may have failed.
    const { countryCode, phoneNumber } = preferencesModel.get("preferences.mobile");
    accountManagementModel.setPhoneNumber(countryCode, phoneNumber);
  }

  /** Each write carries all preferences, the account's too: without a fresh read it would put old ones back. */
  protected override async write(): Promise<void> {
    await preferencesModel.reread().catch(refuseSave);
    await checkedWrite(this.#preferences);
    if (!hasNames()) return;
    await accountManagementModel.reread().catch(refuseSave);
    await this.#account.save();
  }

  protected override async readBack(): Promise<boolean> {
    return (await this.#preferences.readBack()) && (!hasNames() || (await this.#account.readBack()));
  }

  protected override async send(): Promise<SaveResult> {
    const edited = [this.#preferences, this.#account, this.#password].filter((draft) => draft.hasEdits);
    const outcome = await this.sandbox.uiInterface.during("", () => this.#sendAll());
    const isPartlySaved = edited.some((draft) => !draft.hasEdits);
    return { outcome, isCutOff: false, message: this.#messageFor(outcome, isPartlySaved) };
  }

  /** The password comes last: its change ends the sign-in that the other writes need. */
  async #sendAll(): Promise<SaveResult["outcome"]> {
    if (this.#unsettledPassword !== undefined) {
      const earlier = await settlePasswordChange(this.sandbox, this.#unsettledPassword);
      if (earlier === "unknown") return earlier;
      this.#unsettledPassword = undefined;
      this.#takeStoredPassword();
      // The code screens have taken over.
      if (!this.sandbox.authentication.loggedIn) return this.hasEdits ? "refused" : "saved";
    }
    const profile = { save: () => this.write(), readBack: () => this.readBack() };
    const result = await runSave(profile, { spinner: false, searchTime });
    if (result.outcome !== "saved" || !this.#password.hasEdits) return result.outcome;
    const outcome = await changePassword(this.sandbox, this.#password);
    if (outcome === "saved") this.#takeStoredPassword();
    if (outcome === "unknown") this.#unsettledPassword = this.#password.get(newPassword);
    return outcome;
  }

  #messageFor(outcome: SaveResult["outcome"], isPartlySaved: boolean): string {
    if (outcome === "saved") return "";
    if (outcome === "unknown") return cannotTell();
    if (!isPartlySaved) return t("Your data has not been saved. Please try again.");
    return this.#account.hasEdits || this.#preferences.hasEdits
      ? t("Some of your changes have not been saved. Please try again.")
      : t("Your password has not been changed. Your other changes were saved.");
  }

  protected override get checkedModels() {
    return [];
  }

  #takeStoredPassword(): void {
    const { username = "", password = "" } = this.sandbox.connectivity.getCredentials();
    passwordChangeModel.set({
      username,
      passwordChange: { currentPassword: password, newPassword: password },
    });
    this.#password.rebase();
  }

  async #closeAccount(): Promise<void> {
    const { dialog, twoStepVerification, uiInterface } = this.sandbox;
    const isConfirmed = await dialog.alert({
      title: t("Do you want to close your account?"),
      message: t(
        "Closing your account will permanently delete your login credentials and other information associated with your account.",
      ),
      buttonLabels: { cancel: t("Cancel"), confirm: t("Delete account") },
      classes: { buttons: "danger" },
    });
    if (!isConfirmed) return;
    this.hideFailMsg();
    const outcome = await uiInterface.during("", () =>
      whileAccountChanges(this.sandbox, () => closeAccount(this.sandbox)),
    );
    if (outcome === "closed") {
      await twoStepVerification.deleteTwoSVOauthSettings();
      adminLogout(this.sandbox);
    } else if (outcome === "notSent") {
      this.showFailMsg(t("Your account has not been closed. Please try again."));
    } else if (outcome === "unknown") {
      this.showFailMsg(
        t("We can't tell whether your account was closed. Try again when you are back online."),
      );
    }
  }
}
