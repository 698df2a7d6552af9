import { cloudLogin } from "../../../extensions/models/account";
import type { Sandbox } from "../../../runtime/sandbox";
import { failureOf } from "../../../vrex-js/failure";

export type SignIn = "signedIn" | "needsCode" | "refused" | "lost";

/** Gets the signed-in account a new token, without showing anything. */
export function signInWith({ authentication, connectivity }: Sandbox, password: string): Promise<SignIn> {
  cloudLogin.set("session.account", { username: connectivity.getCredentials().username ?? "", password });
  return authentication.renewToken().then(
    () => "signedIn",
    (error: unknown) => {
      const failure = failureOf(error);
      return failure.error === "mfa_required" ? "needsCode" : failure.kind === "refused" ? "refused" : "lost";
    },
  );
}
