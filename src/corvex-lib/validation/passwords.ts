/*
 * Checks how a new password is made up, one demand per rule so that each has its own message, and
 * keeps the password out of its hint.
 */
import { text } from "../../runtime/text/translate";
import type { Rule } from "./rule";

export const passwordRules = {
  hasUpperAndLowerCase: {
    fn: (value) => /\p{Lu}/u.test(String(value)) && /\p{Ll}/u.test(String(value)),
    message: text("Use uppercase and lowercase letters."),
  } as Rule<true>,
  hasAtLeastOneNumber: {
    fn: (value) => /\d/.test(String(value)),
    message: text("Use at least 1 number."),
  } as Rule<true>,
  hasPasswordSpecialCharacter: {
    // Letters and digits of any script do not count, nor does a space: "é" fails, "!" passes.
    fn: (value) => /[^\p{L}\p{N}\s]/u.test(String(value)),
    message: text("Use at least 1 special character."),
  } as Rule<true>,
  noPasswordInHint: {
    // Reads both fields from the attributes, ignoring case.
    fn: (_value, { hint, password }) =>
      !hint || !password || !hint.toLowerCase().includes(password.toLowerCase()),
    message: text("Your hint can't contain your password."),
  } as Rule<{ hint?: string | undefined; password?: string | undefined }>,
};
