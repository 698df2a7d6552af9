import { isRefusedPassword } from "../../corvex-lib/corvex-vrex/answer";
import { isFailure } from "../../vrex-js/failure";

/** Errors about the account or its password, as the cloud, the iPhone's host and the sign-in itself name them */
const credentialErrors =
  /^account_|credentials$|^invalid_(grant|signature)$|password_?complexity|no password$|^notLoggedIn$/i;

/**
 * What a failed sign-in says of its credentials. "unknown": nothing, because nobody answered, the service is missing
 * or overloaded, or the mistake is ours. They may still be good.
 */
export type Verdict = "needsCode" | "refused" | "unknown";

export function verdictOn(failure: unknown): Verdict {
  if (!isFailure(failure) || failure.kind !== "refused") return "unknown";
  const { status, result, error, code, errors = [] } = failure;
  const names = [result, error, code, ...errors.map((entry) => entry.error?.code ?? entry.code)];
  if (names.includes("mfa_required")) return "needsCode";
  const isRefused =
    status === 400 || isRefusedPassword(failure) || names.some((name) => credentialErrors.test(name ?? ""));
  return isRefused ? "refused" : "unknown";
}
