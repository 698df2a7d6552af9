import { Failure, type FailureFields } from "../../vrex-js/failure";

const code = "password_complexity_error";

/** The password is right, but the cloud wants a better one before it lets anybody in. */
export function isPasswordRequirementError(answer: FailureFields | undefined): boolean {
  const { error, code: named, errors = [] } = answer ?? {};
  return (error ?? named)?.toLowerCase() === code || errors.some((entry) => entry.error?.code === code);
}

export const outdatedPassword = () => new Failure("refused", { error: code });
