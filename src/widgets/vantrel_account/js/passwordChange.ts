import { vrex } from "../../../corvex-lib/corvex-vrex";
import { cloudLogin } from "../../../extensions/models/account";
import type { passwordChangeModel } from "../../../extensions/models/account/management";
import { devicelist } from "../../../extensions/models/devicelist";
import { isUnanswered } from "../../../extensions/models/requests";
import type { SaveResult } from "../../../extensions/saving/runSave";
import { globalEvent } from "../../../runtime/globalEvent";
import type { Sandbox } from "../../../runtime/sandbox";
import { failureOf } from "../../../vrex-js/failure";

type Draft = typeof passwordChangeModel;
type SignIn = "signedIn" | "needsCode" | "refused" | "lost";

/**
 * Changes the account's password and signs in again, because the cloud ends every sign-in with the change. Once the
 * cloud has taken the password it counts as saved, whatever becomes of the sign-in.
 */
export async function changePassword(sandbox: Sandbox, draft: Draft): Promise<SaveResult["outcome"]> {
  // A request with the old token would be refused, and the refusal would restart the app.
  vrex.pause();
  try {
    const password = draft.get("passwordChange.newPassword");
    let signIn: SignIn;
    try {
      await draft.save(null, { isQuiet: true });
      await keep(sandbox, password);
      signIn = await signInWith(sandbox, password);
    } catch (error) {
      if (!isUnanswered(error)) {
        draft.errorHandler.receive(failureOf(error), draft, { url: draft.writeAction, method: "POST" });
        return "refused";
      }
      signIn = await tryNewPassword(sandbox, password);
      if (signIn === "refused") return "refused";
      if (signIn === "lost") return "unknown";
    }
    if (signIn === "needsCode") await askForCode(sandbox);
    return "saved";
  } finally {
    vrex.resume();
  }
}

/** Stores the new password, and drops what the cloud has forgotten with the old one. */
async function keep({ connectivity, twoStepVerification }: Sandbox, password: string): Promise<void> {
  await connectivity.setCredentials({ password, refresh_token: undefined });
  await twoStepVerification.deleteTwoSVOauthSettings();
}

function signInWith({ authentication, connectivity }: Sandbox, password: string): Promise<SignIn> {
  cloudLogin.set("session.account", { username: connectivity.getCredentials().username ?? "", password });
  return authentication.renewToken().then(
    () => "signedIn",
    (error: unknown) => {
      const failure = failureOf(error);
      return failure.error === "mfa_required" ? "needsCode" : failure.kind === "refused" ? "refused" : "lost";
    },
  );
}

/** After a lost answer only a sign-in can tell which password the cloud has. */
async function tryNewPassword(sandbox: Sandbox, password: string): Promise<SignIn> {
  const { connectivity } = sandbox;
  const { username = "", password: oldPassword = "", refresh_token } = connectivity.getCredentials();
  // The refresh token would be tried first, and says nothing about the password.
  connectivity.deleteCredential("refresh_token");
  const signIn = await signInWith(sandbox, password);
  if (signIn === "needsCode") await keep(sandbox, password);
  else if (signIn !== "signedIn") {
    cloudLogin.set("session.account", { username, password: oldPassword });
    await connectivity.setCredentials({ refresh_token });
  }
  return signIn;
}

/** The app has no valid token until the code is entered: it counts as signed out, and polls nothing. */
async function askForCode({ authentication, connectivity, twoStepVerification }: Sandbox): Promise<void> {
  globalEvent.once("login", devicelist.holdPolling());
  connectivity.iceMachine?.service.send("PAUSE");
  authentication.setLoggedIn(false);
  // The sign-in opens the dashboard only if it does not take it for shown already.
  authentication.fromCache = false;
  await twoStepVerification.startOtpFlow();
}
