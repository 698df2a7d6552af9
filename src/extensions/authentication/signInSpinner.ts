import { t } from "../../runtime/text/translate";
import type { Authentication } from "./authentication";

export function showSignInSpinner({ sandbox }: Authentication): void {
  const classes = { main: "SetUpSpinnerSecure" };
  sandbox.uiInterface.showSpinner(t("Securely logging you in..."), { classes });
}
