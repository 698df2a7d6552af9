/*
 * Checks how `named` turns the varied shapes of a cloud failure into the one name by which a
 * sign-in form finds its message, and how `isPasswordRequirementError` spots a password that has
 * to be replaced. Both are fed plain fields, without an app or a simulated cloud.
 */
import { expect, test } from "vitest";
import { Failure, type FailureFields } from "../../vrex-js/failure";
import { errorTexts, firstError } from "../errorHandler/errorTexts";
import { named } from "./cloudFailures";
import { isPasswordRequirementError } from "./passwordRequirement";

const unexplained = "cloudLogin: fail login";
const listed = (...codes: string[]) => ({ errors: codes.map((code) => ({ error: { code } })) });

// `named` looks through the list first, then `code`, `error` and `statusText`, and takes the first
// name it knows. For the list "NEW_THING" with the error "account_disabled" it passes over the
// stranger and yields "ACCOUNT_DISABLED".
test.each<[string, FailureFields, string]>([
  ["a name of the newer services", { error: "invalid_credentials" }, "INVALID_ACCOUNT_CREDENTIALS"],
  ["a name that the app knows", { error: "ACCOUNT_DISABLED" }, "ACCOUNT_DISABLED"],
  ["a turn of the sign-in", { error: "mfa_required" }, "mfa_required"],
  ["only a list", listed("account_locked_out"), "ACCOUNT_LOCKED_OUT"],
  ["a list with a stranger first", listed("NEW_THING", "account_pending"), "ACCOUNT_PENDING"],
  ["only a code", { code: "ACCOUNT_SECURITY_LOCK" }, "ACCOUNT_SECURITY_LOCK"],
  [
    "a stranger before a known name",
    { ...listed("NEW_THING"), error: "account_disabled" },
    "ACCOUNT_DISABLED",
  ],
  ["only a status text", { statusText: "APP_TIMEOUT" }, "APP_TIMEOUT"],
  ["an unknown status text", { statusText: "Teapot" }, unexplained],
  ["a refused refresh token", { error: "invalid_grant" }, unexplained],
  ["nothing at all", {}, unexplained],
])("the sign-in form finds its message by the known name: %s", (_, fields, error) => {
  const failure = named(new Failure("refused", fields));
  expect(failure).toMatchObject({ kind: "refused", error });
  // The fallback name has no message of its own to find, so those rows skip this check.
  if (error !== unexplained) expect(firstError(errorTexts(failure))).toBe(error);
});

test("a list keeps the names that nobody knows", () => {
  const { errors } = named(new Failure("refused", listed("account_pending", "NEW_THING")));
  expect(errors).toEqual(listed("ACCOUNT_PENDING", "NEW_THING").errors);
});

// Upper case counts in `code` but not in a list.
test.each<[FailureFields | undefined, boolean]>([
  [{ error: "password_complexity_error" }, true],
  [{ code: "PASSWORD_COMPLEXITY_ERROR" }, true],
  [listed("password_complexity_error"), true],
  [listed("PASSWORD_COMPLEXITY_ERROR"), false],
  [{ error: "invalid_credentials" }, false],
  [undefined, false],
])("a password that the cloud wants replaced: %j", (answer, isOne) =>
  expect(isPasswordRequirementError(answer)).toBe(isOne),
);
