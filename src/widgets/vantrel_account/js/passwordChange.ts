import { whileAccountChanges } from "../../../extensions/authentication/issuer";
import { cloudLogin } from "../../../extensions/models/account";
import type { passwordChangeModel } from "../../../extensions/models/account/management";
import { isUnanswered } from "../../../extensions/models/requests";
import type { SaveResult } from "../../../extensions/saving/runSave";
import type { Sandbox } from "../../../runtime/sandbox";
import { failureOf } from "../../../vrex-js/failure";
import { type SignIn, signInWith } from "./signIn";

type Draft = typeof passwordChangeModel;
type Outcome = SaveResult["outcome"];

/**
 * Changes the account's password and signs in again, because the cloud ends every sign-in with the change. Once the
 * cloud has taken the password it counts as saved, whatever becomes of the sign-in.
 */
export function changePassword(sandbox: Sandbox, draft: Draft): Promise<Outcome> {
  const password = draft.get("passwordChange.newPassword");
  return whileAccountChanges(sandbox, async () => {
    try {
      await draft.save(null, { isQuiet: true });
    } catch (error) {
      if (isUnanswered(error)) return tryNewPassword(sandbox, password);
      draft.errorHandler.receive(failureOf(error), draft, { url: draft.writeAction, method: "POST" });
      return "refused";
    }
    await keep(sandbox, password);
    return goOn(sandbox, await signInWith(sandbox, password));
  });
}

/** Finds out later what became of a change whose outcome was unknown. */
export const settlePasswordChange = (sandbox: Sandbox, password: string): Promise<Outcome> =>
  whileAccountChanges(sandbox, () => tryNewPassword(sandbox, password));

/** Stores the new password, and drops what the cloud has forgotten with the old one. */
async function keep({ connectivity, twoStepVerification }: Sandbox, password: string): Promise<void> {
  await connectivity.setCredentials({ password, refresh_token: undefined });
  await twoStepVerification.deleteTwoSVOauthSettings();
}

/** The cloud has the new password. */
async function goOn(sandbox: Sandbox, signIn: SignIn): Promise<Outcome> {
  if (signIn === "needsCode") await sandbox.twoStepVerification.askForCode();
  return "saved";
}

/** After a lost answer only a sign-in can tell which password the cloud has. */
async function tryNewPassword(sandbox: Sandbox, password: string): Promise<Outcome> {
  const { connectivity } = sandbox;
  const { username = "", password: oldPassword = "", refresh_token } = connectivity.getCredentials();
  // The refresh token would be tried first, and says nothing about the password.
  connectivity.deleteCredential("refresh_token");
  const signIn = await signInWith(sandbox, password);
  if (signIn === "needsCode") await keep(sandbox, password);
  if (signIn === "needsCode" || signIn === "signedIn") return goOn(sandbox, signIn);
  cloudLogin.set("session.account", { username, password: oldPassword });
  await connectivity.setCredentials({ refresh_token });
  return signIn;
}
