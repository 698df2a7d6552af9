import { isRefusedPassword } from "../../corvex-lib/corvex-vrex/answer";
import { isFailure } from "../../vrex-js/failure";

/** Errors about the account or its password, as the cloud, the iPhone's host and the sign-in itself name them */
const credentialErrors =
  /^account_|credentials$|^invalid_(grant|signature)$|^mfa_required$|password_?complexity|no password$|^notLoggedIn$/i;

/** Whether the credentials themselves were refused. A missing or overloaded service and a bug of ours are not that. */
export function isRefusedSignIn(failure: unknown): boolean {
  if (!isFailure(failure) || failure.kind !== "refused") return false;
  const { status, result, error, code, errors = [] } = failure;
  const names = [result, error, code, ...errors.map((entry) => entry.error?.code ?? entry.code)];
  return (
    status === 400 || isRefusedPassword(failure) || names.some((name) => credentialErrors.test(name ?? ""))
  );
}
