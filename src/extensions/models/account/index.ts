import { shareModels } from "../registry";
import { maskedMFAMethods, mfaMethodsCollection, TwoStepVerificationCode } from "./mfaMethods";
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
  twoStepVerificationCode: TwoStepVerificationCode,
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
  TwoStepVerificationCode,
};
