/*
 * Pairs the names of the account states with what is drawn for them. States with behaviour of
 * their own are page classes wrapped by view, while the two dead ends without internet or cloud
 * are plain steps. Those two take functions, so their texts are translated when the step is built
 * and not when the module loads.
 */
import sadCloud from "../../../../assets/setup/sad-cloud.svg?no-inline";
import { t } from "../../../../runtime/text/translate";
import type { Step } from "../../../../shared/stepLayout";
import { plain, view } from "../setupPage";
import { CallSupport } from "./callSupport";
import { CloudProvisioning } from "./cloudProvisioning";
import { ForgotPassword } from "./forgotPassword";
import { Login } from "./login";
import { NeedsToLogin } from "./needsToLogin";
import { SignUp } from "./signUp";

/**
 * The two callers differ only in the reason, so title, picture and button stay the same for both.
 * The type argument lets the button name no other event than NEXT.
 */
const withoutCloud = (reason: string): Step<"NEXT"> => ({
  leave: "back",
  title: t("Connect to your new Vantrel router's Wi-Fi"),
  lines: [reason],
  picture: sadCloud,
  main: ["NEXT", t("Show me how")],
});

/** The account, the node's link to it, and what stands in the way */
export const accountViews = {
  login: view(Login),
  signUp: view(SignUp),
  forgotPassword: view(ForgotPassword),
  needsToLogin: view(NeedsToLogin),
  cloudProvisioning: view(CloudProvisioning, "SET_132"),
  callSupport: view(CallSupport),

  checkCloudFail: plain(() =>
    withoutCloud(
      t(
        "Your device has no internet access. You'll need to connect to your new Vantrel router's Wi-Fi to proceed with setup.",
      ),
    ),
  ),

  cloudUnavailable: plain(() =>
    withoutCloud(
      t(
        "The Vantrel cloud is temporarily unavailable. You'll need to connect to your new Vantrel router's Wi-Fi to proceed with setup.",
      ),
    ),
  ),
};
