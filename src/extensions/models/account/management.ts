/*
 * Holds the models for managing a signed-in account: its name and phone, its password, its
 * closure, and the removal of a network. Loading the module creates the single models and
 * registers them with the `deleteNetworkModel` factory as `accountManagement`. The account model
 * keeps a display form of the phone number beside the number itself: it is composed whenever an
 * answer is parsed or a number is set, and removed again in `toJSON`. The formatter behind it is
 * loaded on request, and until then a plain joined text takes its place.
 */
import * as v from "valibot";
import { ruleSet } from "../../../corvex-lib/validation";
import { accountFields, passwordChangeFields } from "../../../corvex-lib/vrex-field-config/account";
import type { FieldConfig } from "../../../corvex-lib/vrex-field-config/field";
import { create } from "../../../runtime/create";
import { withoutPath } from "../../../runtime/paths";
import { markupText } from "../../../runtime/text/translate";
import type { ErrorTable } from "../../errorHandler/errorTable";
import { shareModels } from "../registry";
import { VantrelModel } from "../vantrelModel";
import { outputOf } from "../wireTypes";
import { newPasswordOptions, newPasswordRules } from "./newPassword";
import { CloudPreferences, type Locale, type Mobile, preferencesModel } from "./preferences";

interface ComposedMobile extends Mobile {
  /** For display. It never travels. */
  composedPhoneNumber?: string;
}

interface Account {
  account: {
    username?: string;
    firstName: string;
    lastName: string;
    preferences: {
      locale: Locale;
      newsletterOptIn: boolean | string;
      mfaEnabled: boolean;
      mobile: ComposedMobile;
    };
  };
}

const mobilePath = "account.preferences.mobile";

class AccountManagementModel extends VantrelModel<Account> {
  override isCloud = true;
  override readonly getUrl = "/user-service/rest/accounts/self";
  /**
   * Partial, because an answer may hold only some of the account's fields.
   */
  override schema = v.object({
    account: v.partial(
      v.object({
        username: v.string(),
        firstName: v.string(),
        lastName: v.string(),
        preferences: CloudPreferences,
      }),
    ),
  });
  override readonly setUrl = "/user-service/rest/accounts/self";
  override updateViaPut = true;
  override cache = { id: "accountManagement" };
  override defaults = (): Account => ({
    account: {
      firstName: "",
      lastName: "",
      preferences: {
        locale: { country: "", language: "" },
        newsletterOptIn: false,
        mfaEnabled: false,
        mobile: { countryCode: "", phoneNumber: "" },
      },
    },
  });
  /**
   * Only the names have rules here, so an account without a phone number can still be saved.
   */
  override validation = {
    "account.firstName": ruleSet.cloudAccountFirstName,
    "account.lastName": ruleSet.cloudAccountLastName,
  };
  override fieldConfig = accountFields;
  /**
   * Undefined until `loadPhoneNumberRules` has run. `typeof import` is a type only and doesn't
   * load the module.
   */
  #international: typeof import("./phoneNumber").international | undefined;
  /**
   * The display field is not in `accountFields`, so it borrows the label of the phone number.
   * Without a label it gets an empty entry rather than a label of undefined.
   */
  override formBuilderExtend = (): FieldConfig => {
    const label = accountFields[`${mobilePath}.phoneNumber`]?.label;
    return { [`${mobilePath}.composedPhoneNumber`]: label === undefined ? {} : { label } };
  };

  /**
   * Adds the display form to an account that comes from the cloud.
   */
  override parse(answer: unknown): Partial<Account> | undefined {
    const output = (outputOf(answer) ?? {}) as Partial<Account>;
    const { account } = output;
    // Some writes are answered with nothing.
    if (!account) return undefined;
    // An answer may leave the number out. The one already in the model is then kept, as it would
    // otherwise vanish from the screen after a save.
    const mobile = account.preferences?.mobile ?? this.get("account.preferences.mobile");
    const preferences = { ...account.preferences, mobile: this.#composed(mobile) };
    return { ...output, account: { ...account, preferences } };
  }

  /** The cloud switches two-step verification itself, and refuses everything along with an empty phone number. */
  override toJSON() {
    // Both paths are left out of every request, whatever their values.
    const unsent = ["account.preferences.mfaEnabled", `${mobilePath}.composedPhoneNumber`];
    // With an empty number the country code goes too. With "+1" and "2025550143" exactly these two
    // fields of `mobile` are sent.
    if (!this.get("account.preferences.mobile.phoneNumber")) unsent.push(mobilePath);
    return unsent.reduce<Partial<Account>>(withoutPath, this.attributes);
  }

  /**
   * The way to change the number: it replaces the whole `mobile`, so the display form can't lag
   * behind. Setting `phoneNumber` alone would leave the old text standing.
   */
  setPhoneNumber(countryCode: string, phoneNumber: string): void {
    this.set("account.preferences.mobile", this.#composed({ countryCode, phoneNumber }));
  }

  /**
   * Without the rules, "+1" and "2025550143" give "+1 2025550143"; with them, "+1 202 555 0143".
   * Omitted parts count as empty, so the blank between them remains.
   */
  createComposedPhoneNumber(countryCode = "", phoneNumber = ""): string {
    return this.#international?.(countryCode, phoneNumber) ?? `${countryCode} ${phoneNumber}`;
  }

  /** To be awaited by a screen that shows the number: the rules of all countries weigh too much for a sign-in. */
  async loadPhoneNumberRules(): Promise<void> {
    this.#international = (await import("./phoneNumber")).international;
    // The display form is stored and not worked out on reading, so the present number has to be
    // set once more to be shown by the new rules.
    const { countryCode, phoneNumber } = this.get("account.preferences.mobile");
    this.setPhoneNumber(countryCode, phoneNumber);
  }

  #composed(mobile: Mobile): ComposedMobile {
    const composedPhoneNumber = this.createComposedPhoneNumber(mobile.countryCode, mobile.phoneNumber);
    return { ...mobile, composedPhoneNumber };
  }
}

interface PasswordChange {
  /** Only for the rules */
  username?: string;
  passwordChange: { newPassword: string; currentPassword: string };
}

/** After it the cloud knows no sign-in and no remembered phone of the account any more. */
class PasswordChangeModel extends VantrelModel<PasswordChange> {
  override isCloud = true;
  override readonly setUrl = "/user-service/rest/v2/accounts/self/passwordchanges";
  override defaults = (): PasswordChange => ({ passwordChange: { newPassword: "", currentPassword: "" } });
  /**
   * Passes a function, because the address is not known when the model is created. It is read when
   * the rule runs, so `username` must be set before the save.
   */
  override validation = {
    "passwordChange.newPassword": newPasswordRules(() => this.get("username")),
  };
  override validationOptions = newPasswordOptions("passwordChange.newPassword");
  override fieldConfig = passwordChangeFields;
  override formBuilderExtend = (): FieldConfig => ({
    "passwordChange.newPassword": { display: { mask: "●" } },
  });
  override errorHandlerConfig: ErrorTable = {
    PASSWORD_COMPLEXITY_ERROR: {
      element: ".form:first-of-type",
      attach: "before",
      message: markupText("Something went wrong. Please try again"),
    },
  };

  /**
   * Leaves out `username`, which is in the model for the rules alone.
   */
  override toJSON() {
    return { passwordChange: this.attributes.passwordChange };
  }
}

interface Closure {
  account: { username: string; password: string };
}

/**
 * Needs the address and the password again, although the user is signed in.
 */
class AccountDeletionModel extends VantrelModel<Closure> {
  override isCloud = true;
  override readonly setUrl = "/user-service/rest/accountdeletion";
  override defaults = (): Closure => ({ account: { username: "", password: "" } });
}

/** Takes a network out of the account. */
class DeleteNetworkModel extends VantrelModel {
  override isCloud = true;
  override isDeleteAction = true;
}

const accountManagementModel = create(AccountManagementModel);
const passwordChangeModel = create(PasswordChangeModel);
const accountDeletionModel = create(AccountDeletionModel);

/**
 * Returns a new model for each call, since the network is part of the path. Two deletions
 * therefore don't share state.
 */
function deleteNetworkModel({ networkId }: { networkId: string }): DeleteNetworkModel {
  const model = create(DeleteNetworkModel);
  // Encoded, so that a character such as "/" in the id can't split the path: "a/b" becomes
  // "a%2Fb".
  model.setUrl = `/device-service/rest/networks/${encodeURIComponent(networkId)}`;
  return model;
}

const group = {
  accountManagementModel,
  preferencesModel,
  passwordChangeModel,
  accountDeletionModel,
  deleteNetworkModel,
};

declare module "../registry" {
  interface SharedModels {
    accountManagement: typeof group;
  }
}

shareModels("accountManagement", group);

export {
  accountDeletionModel,
  accountManagementModel,
  deleteNetworkModel,
  passwordChangeModel,
  preferencesModel,
};
