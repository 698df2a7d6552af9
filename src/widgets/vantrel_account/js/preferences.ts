import { preferencesModel } from "../../../extensions/models/account/preferences";

export function hasPhoneNumber(): boolean {
  const { countryCode, phoneNumber } = preferencesModel.get("preferences.mobile") ?? {};
  return Boolean(countryCode && phoneNumber);
}

/** The cloud switches two-step verification with its delivery methods; the model follows without a read. */
export function setMfaEnabled(isEnabled: boolean): void {
  preferencesModel.set("preferences.mfaEnabled", isEnabled);
  preferencesModel.preserveState();
}
