import { mfaMethodsCollection } from "../../../extensions/models/account";
import { preferencesModel } from "../../../extensions/models/account/preferences";
import { codeOf } from "../../../extensions/twoStepVerification/challenge";
import type { CodeMethod } from "../../../extensions/twoStepVerification/twoStepVerification";

/** The delivery method, if it is on */
export const findMethod = (name: CodeMethod) =>
  mfaMethodsCollection.models.find((model) => model.get("method").toLowerCase() === name);

export function hasPhoneNumber(): boolean {
  const { countryCode, phoneNumber } = preferencesModel.get("preferences.mobile") ?? {};
  return Boolean(countryCode && phoneNumber);
}

/** The cloud switches two-step verification with its delivery methods; the model follows without a read. */
export function setMfaEnabled(isEnabled: boolean): void {
  preferencesModel.set("preferences.mfaEnabled", isEnabled);
  // An undo point would make unread preferences count as known.
  if (preferencesModel.isKnown) preferencesModel.preserveState();
}

/** The cloud refuses to list the methods of an account that has none. */
export const readMethods = (): Promise<void> =>
  mfaMethodsCollection.reread().catch((failure: unknown) => {
    if (codeOf(failure) !== "MFA_NOT_ENABLED") throw failure;
    mfaMethodsCollection.reset([]);
  });
