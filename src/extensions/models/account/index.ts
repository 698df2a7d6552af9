/*
 * Gathers the account models that work without the management screens, registers them as
 * `accountModel` when first imported, and exports them by name. The declaration below merges the
 * group's type into the registry, so both must use the same key.
 */
import { shareModels } from "../registry";
import { maskedMFAMethods, mfaMethodsCollection } from "./mfaMethods";
import { associatedNetworks } from "./networks";
import { cloudLogin } from "./signIn";
import { accountStatus, forgotPassword, resendVerification, signUp } from "./signUp";

const group = {
  associatedNetworks,
  cloudLogin,
  signUp,
  forgotPassword,
  accountStatus,
  resendVerification,
  maskedMFAMethods,
  mfaMethodsCollection,
};

declare module "../registry" {
  interface SharedModels {
    accountModel: typeof group;
  }
}

shareModels("accountModel", group);

export {
  accountStatus,
  associatedNetworks,
  cloudLogin,
  forgotPassword,
  maskedMFAMethods,
  mfaMethodsCollection,
  resendVerification,
  signUp,
};
