import { text } from "../../runtime/text/translate";
import { type AttributesMarker, type Rule, unlessEmpty } from "./rule";
import type { RuleSet } from "./rules";

/** Rules of the maker's cloud accounts */
export const accountRules = {
  /** Roughly: the cloud knows which addresses exist. */
  email: {
    fn: unlessEmpty((value) => /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/.test(value.trim())),
    message: text("Enter a valid email address."),
  } as Rule<true>,
  noEmailInPassword: {
    fn: (_value, { email, password }) => !email || !password?.toLowerCase().includes(email.toLowerCase()),
    message: text("Your password can't contain your email address."),
  } as Rule<{ email?: string | undefined; password?: string | undefined }>,
};

export const accountRuleSet = {
  cloudAccountName: { required: true, email: true, maxLength: 254 },
  /** For signing in: a password that was set under older rules is good enough. */
  cloudAccountPassword: { required: true },
  cloudAccountFirstName: { required: true, maxLength: 64 },
  cloudAccountLastName: { required: true, maxLength: 64 },
} satisfies Record<string, RuleSet>;

export const accountRuleSetInterop = {
  cloudAccountCreateNewPassword: () => ({
    hasUpperAndLowerCase: true,
    hasAtLeastOneNumber: true,
    minLength: 10,
    hasPasswordSpecialCharacter: true,
    maxLength: 64,
  }),
} satisfies Record<string, (param: AttributesMarker) => RuleSet>;
