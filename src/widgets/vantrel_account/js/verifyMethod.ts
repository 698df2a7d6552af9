import type { CodeMethod } from "../../../extensions/twoStepVerification/twoStepVerification";
import { navigate } from "../../../runtime/navigate";
import type { Sandbox } from "../../../runtime/sandbox";

/** Sends a code by the method, and opens the screen that takes it. */
export function verifyMethod({ twoStepVerification }: Sandbox, currentMethod: CodeMethod): void {
  // Without a verification token the challenge fetches a fresh one.
  twoStepVerification.setVerificationToken("");
  const sending = twoStepVerification.startChallenge(currentMethod);
  // The code screen shows the failure.
  sending.catch(() => {});
  navigate("vantrel_account/twoSVEnterVerificationCode", { currentMethod, sending });
}
