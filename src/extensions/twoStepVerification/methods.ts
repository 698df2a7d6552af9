/*
 * Switches delivery methods of the account on and off, with one cloud request for either.
 */
import { cloud } from "../../vrex-js/cloud-rest";
import { codeOf } from "./challenge";
import type { TwoStepVerification } from "./twoStepVerification";

export function addMfaMethod({ getVerificationToken }: TwoStepVerification, otp: string): Promise<unknown> {
  const body = { otp, verificationToken: getVerificationToken() };
  // Sent with `noRetries`, as a repeat would present the same one-time code again.
  return cloud.send("/user-service/rest/accounts/self/mfa-validate", "POST", body, { noRetries: true });
}

/** One that is gone already counts as removed. */
export async function removeMfaMethod(id: string): Promise<void> {
  // The id is encoded so that a slash in it can't change the path.
  const path = `/user-service/rest/accounts/self/mfa-methods/${encodeURIComponent(id)}`;
  try {
    await cloud.send(path, "DELETE", {});
  } catch (failure) {
    if (codeOf(failure) === "MFA_METHOD_NOT_FOUND") return;
    console.warn("a delivery method was not removed", failure);
    throw failure;
  }
}
