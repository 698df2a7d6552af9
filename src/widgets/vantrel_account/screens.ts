/*
 * Declares the paths of the account screens and the options two of them take, so that navigation
 * to them can be type-checked.
 */
import type { CodeMethod } from "../../extensions/twoStepVerification/twoStepVerification";
import { screen } from "../../runtime/screenPaths";

const screens = {
  vantrel_account: screen(),
  "vantrel_account/helpInfo": screen(),
  "vantrel_account/selectCountryCode": screen(),
  "vantrel_account/twoStepVerification": screen(),
  "vantrel_account/twoSVEnabled": screen(),
  "vantrel_account/twoSVEnterPhoneNumber": screen<{ isEditing?: boolean }>(),
  "vantrel_account/twoSVEnterVerificationCode": screen<{
    currentMethod?: CodeMethod;
    /** The code is still being sent. */
    sending?: Promise<void>;
  }>(),
};

type Declared = typeof screens;
/**
 * Merges these paths into the shared Screens interface, where OptionsOf can look up a screen's
 * options by its path.
 */
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
