import { navigate } from "../../runtime/navigate";
import { shown } from "../../runtime/screens";
import { maskedMFAMethods } from "../models/account";
import type { TwoStepVerification } from "./twoStepVerification";

/** The user goes on where the sign-in began when the code is given up. The dashboard is no such place. */
const backPath = () => (/^vantrel_(login|nodes_setup|setup)/.test(shown.path) ? shown.path : "vantrel_login");

export async function startOtpFlow(service: TwoStepVerification): Promise<void> {
  const backButtonPath = backPath();
  service.sandbox.authentication.awaitsCode = true;
  // Whoever cannot be told how the codes travel gets one by e-mail.
  await maskedMFAMethods.fetch().catch(() => {});
  if (maskedMFAMethods.get("hasEmailAndSmsMethods")) {
    navigate("vantrel_login/twoSVChooseDeliveryMethod", { backButtonPath });
    return;
  }
  const hasSms = maskedMFAMethods.get("methods").some(({ method }) => method === "sms");
  const currentMethod = hasSms ? "sms" : "email";
  // The screen tells the user if it fails.
  const sending = service.startChallenge(currentMethod);
  navigate("vantrel_login/twoSVEnterVerificationCode", { currentMethod, sending, backButtonPath });
}
