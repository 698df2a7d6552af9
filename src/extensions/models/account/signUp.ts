/*
 * Holds the models behind creating a cloud account, asking for a new password, reading an
 * account's status and having the verification mail sent again. The new-password and status
 * requests find the account through a path built from the username, so that has to be set first.
 * createAccount joins two of the models: when a save gets no answer, it reads the account's status
 * to learn whether the account was made after all.
 */
import * as v from "valibot";
import { ruleSet } from "../../../corvex-lib/validation";
import { passwordResetFields, signUpFields } from "../../../corvex-lib/vrex-field-config/account";
import { create } from "../../../runtime/create";
import { isUnanswered } from "../requests";
import { VantrelModel } from "../vantrelModel";
import { cloudLoginErrorConfig } from "./errors";
import { newPasswordOptions, newPasswordRules } from "./newPassword";

/** The part of a path that names an account */
const accountPath = (username: string | undefined) =>
  `/user-service/rest/accounts/${encodeURIComponent(username ?? "")}`;

interface NewAccount {
  account: {
    username: string;
    password: string;
    firstName: string;
    lastName: string;
    preferences: { locale: { language: string; country: string } };
  };
}

class SignUp extends VantrelModel<NewAccount> {
  override isCloud = true;
  override readonly setUrl = "/user-service/rest/v2/accounts/u?purpose=CLOUD_ACCT_SETUP";
  override defaults = (): NewAccount => ({
    account: {
      username: "",
      password: "",
      firstName: "",
      lastName: "",
      preferences: { locale: { language: "", country: "" } },
    },
  });
  override fieldConfig = signUpFields;
  /**
   * The password rules get a function instead of a value, so they read the username that is in the
   * form when they ask, not the empty default.
   */
  override validation = {
    "account.firstName": ruleSet.cloudAccountFirstName,
    "account.lastName": ruleSet.cloudAccountLastName,
    "account.username": ruleSet.cloudAccountName,
    "account.password": newPasswordRules(() => this.get("account.username")),
  };
  override validationOptions = newPasswordOptions("account.password");
  override errorHandlerConfig = cloudLoginErrorConfig;

  /** The answer has the account without its password. The model keeps what was typed. */
  override parse(): undefined {
    return undefined;
  }

  /** Saves without a message. After a lost answer, an account that awaits its verification is the one just made. */
  async createAccount(): Promise<void> {
    try {
      await this.save(null, { isQuiet: true });
    } catch (failure) {
      // A failure that came with an answer is final and goes to the caller at once. The status
      // matters only where the outcome is unknown.
      if (!isUnanswered(failure)) throw failure;
      // A model of its own keeps this lookup out of the exported accountStatus, whose username and
      // answer stay as they are.
      const status = create(AccountStatus);
      status.set({ username: this.get("account.username") });
      // A failed lookup is swallowed on purpose: account then stays undefined, the comparison
      // below fails, and the caller gets the failure of the save, not that of the lookup.
      await status.fetch({ isQuiet: true }).catch(() => {});
      if (status.get("account")?.status !== "ACTIVE_VERIFICATION_PENDING") throw failure;
    }
  }
}

/** Has the cloud send instructions for a new password. */
class ForgotPasswordModel extends VantrelModel<{ username?: string }> {
  override isCloud = true;
  /**
   * A function, so the username is read when the address is needed. It is encoded as one path
   * segment: "a/b" becomes "a%2Fb".
   */
  override setUrl = () => `${accountPath(this.get("username"))}/passwordresets`;
  override sendSettings = { noRetries: true };
  override fieldConfig = passwordResetFields;
  override validation = { username: ruleSet.cloudAccountName };
  override errorHandlerConfig = cloudLoginErrorConfig;
}

/**
 * account is absent until an answer has come, so readers need the optional access that
 * createAccount uses.
 */
class AccountStatus extends VantrelModel<{ username: string; account?: { status: string } }> {
  override isCloud = true;
  override getUrl = () => `${accountPath(this.get("username"))}/status`;
  override schema = v.object({ account: v.object({ status: v.string() }) });
  override defaults = () => ({ username: "" });
  override errorHandlerConfig = cloudLoginErrorConfig;
}

/**
 * Each entry of parameters wraps its pair once more: { parameter: { name, value } }.
 */
interface Verification {
  verification: { type: string; parameters: { parameter: { name: string; value: string } }[] };
}

/** Has the cloud send the mail again that asks whether the address is right. */
class ResendVerification extends VantrelModel<Verification> {
  override isCloud = true;
  override readonly setUrl = "/user-service/rest/verifications";
  override defaults = (): Verification => ({ verification: { type: "ACCOUNT_CREATION", parameters: [] } });
}

export const signUp = create(SignUp);
export const forgotPassword = create(ForgotPasswordModel);
export const accountStatus = create(AccountStatus);
export const resendVerification = create(ResendVerification);
