/*
 * Warns that the account holder will hear of a password change, then leads on to the new password
 * or back out of the recovery.
 */
import letter from "../../../assets/login/letter.svg?no-inline";
import { t } from "../../../runtime/text/translate";
import type { Step } from "../../../shared/stepLayout";
import { StepPage } from "../../../shared/stepPage";

type Event = "CONTINUE" | "NEVERMIND";

/** The router has an owner, who is to know when somebody else gives it a new password. */
export class NotifyAccountHolderView extends StepPage<Event> {
  override viewName = "notifyAccountHolder";

  readonly answers = {
    CONTINUE: () => this.navigate("vantrel_login/createNodePassword"),
    NEVERMIND: () => {
      // The PIN screen leaves the history before the step back, which would otherwise land on it.
      this.sandbox.history.remove("vantrel_login/enterNodePin");
      this.sandbox.history.back();
    },
  };

  step(): Step<Event> {
    return {
      title: t("The account holder will be notified if this router password is changed"),
      picture: letter,
      main: ["CONTINUE", t("Continue")],
      others: [["NEVERMIND", t("Never mind")]],
    };
  }
}
