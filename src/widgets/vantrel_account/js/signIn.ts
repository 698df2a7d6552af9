/*
 * Signs the stored username in with the given password: the pair goes into cloudLogin before the
 * token is renewed, and a refused renewal resolves to a verdict instead of rejecting.
 */
import { type Verdict, verdictOn } from "../../../extensions/authentication/verdict";
import { cloudLogin } from "../../../extensions/models/account";
import type { Sandbox } from "../../../runtime/sandbox";

export type SignIn = "signedIn" | Verdict;

/** Gets the signed-in account a new token, without showing anything. */
export function signInWith({ authentication, connectivity }: Sandbox, password: string): Promise<SignIn> {
  cloudLogin.set("session.account", { username: connectivity.getCredentials().username ?? "", password });
  return authentication.renewToken().then(() => "signedIn", verdictOn);
}
