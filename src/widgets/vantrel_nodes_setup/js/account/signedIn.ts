/*
 * Records a finished sign-in by removing the stored setup:noLogin mark and setting loggedIn on
 * both the authentication and the connectivity object.
 */
import type { Sandbox } from "../../../../runtime/sandbox";
import { local } from "../../../../runtime/store";
import { t } from "../../../../runtime/text/translate";

export const signInSpinner = () => ({ title: t("Securely logging you in...") });

export function noteSignedIn({ authentication, connectivity }: Sandbox): void {
  local.remove("setup:noLogin");
  authentication.loggedIn ||= true;
  connectivity.loggedIn = true;
}
