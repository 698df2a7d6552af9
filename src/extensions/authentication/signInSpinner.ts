import { getActiveView } from "../../runtime/screens";
import { t } from "../../runtime/text/translate";
import type { Authentication } from "./authentication";

/** White like the sign-in screen. Before the first screen the page is dark, and white would be a flash. */
export function showSignInSpinner({ sandbox }: Authentication): void {
  const options = getActiveView() ? { classes: { main: "SetUpSpinnerSecure" } } : {};
  sandbox.uiInterface.showSpinner(t("Securely logging you in..."), options);
}
