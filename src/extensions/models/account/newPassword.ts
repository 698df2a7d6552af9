import { failuresOf, type RuleSet, ruleSetInterop } from "../../../corvex-lib/validation";
import { passwordRequirementsTemplate } from "../../../partials/passwordRequirements";
import type { ValidationOptions } from "../../ui/forms/dynamicValidation";

/** Rules for a password that is chosen for an account with the given e-mail address. */
export const newPasswordRules = (email: () => string | undefined): RuleSet => ({
  ...ruleSetInterop.cloudAccountCreateNewPassword(),
  fn: (password, path, attributes) => {
    const param = { email: email(), password: String(password ?? "") };
    return failuresOf({ noEmailInPassword: { param } }, password, path, attributes)[0];
  },
});

/** Shows under the field what the password still lacks. */
export const newPasswordOptions = (path: string): ValidationOptions => ({
  dynamicValidation: {
    [path]: ["hasUpperAndLowerCase", "hasAtLeastOneNumber", "minLength", "hasPasswordSpecialCharacter"],
  },
  validationTemplate: { [path]: passwordRequirementsTemplate },
});
