/*
 * Describes the fields of the account forms: sign-up, password reset, account details and password
 * change. Each table maps an attribute path to a label, a keyboard kind and an autofill hint. The
 * objects at the top are shared between tables, so a change to one reaches each form that uses it.
 */
import { text } from "../../runtime/text/translate";
import type { FieldConfig } from "./field";

/**
 * The const assertion keeps kind as the literal "email"; widened to string it would not fit
 * FieldKind.
 */
const emailAddress = {
  label: text("Email Address"),
  placeholder: text("Enter email address"),
  kind: "email",
  autocomplete: "username",
} as const;
/**
 * The new password of passwordChangeFields spreads this and replaces the label, so the length
 * limit, the autofill hint and the guard against copying hold there too.
 */
const newPassword = {
  label: text("Password"),
  placeholder: text("Enter password"),
  kind: "password",
  autocomplete: "new-password",
  maxlength: 64,
  isGuarded: true,
} as const;
const firstName = {
  label: text("First Name"),
  kind: "name",
  autocomplete: "given-name",
  maxlength: 64,
} as const;
const lastName = {
  label: text("Last Name"),
  kind: "name",
  autocomplete: "family-name",
  maxlength: 64,
} as const;

/** `/user-service/rest/accounts/u` */
export const signUpFields: FieldConfig = {
  "account.firstName": firstName,
  "account.lastName": lastName,
  "account.username": emailAddress,
  "account.password": newPassword,
};

/** `/user-service/rest/account/passwordresets` */
export const passwordResetFields: FieldConfig = { username: emailAddress };

/** `/user-service/rest/accounts/self` */
export const accountFields: FieldConfig = {
  "account.username": { label: text("Email Address"), kind: "email" },
  "account.firstName": firstName,
  "account.lastName": lastName,
  "account.preferences.mobile.phoneNumber": { label: text("Mobile Phone Number"), kind: "phone" },
};

/** `/user-service/rest/accounts/self/passwordchanges` */
export const passwordChangeFields: FieldConfig = {
  "passwordChange.currentPassword": {
    label: text("Current Password"),
    kind: "password",
    autocomplete: "current-password",
    isGuarded: true,
  },
  // The field opens with the stored password in it, and whoever holds the phone need not know that.
  "passwordChange.newPassword": { ...newPassword, label: text("New Password"), isConcealed: true },
};
