import restart from "../../../../assets/setup/restart.svg?no-inline";
import { navigate } from "../../../../runtime/navigate";
import { t } from "../../../../runtime/text/translate";
import type { Step } from "../../../../shared/stepLayout";
import { StepPage } from "../../../../shared/stepPage";

/** A child has joined, but has not come back from its last check. */
export class RestartNode extends StepPage<"done"> {
  readonly answers = {
    done: () => navigate(this.sandbox.authentication.loggedIn ? "vantrel_homescreen" : "vantrel_login"),
  };

  step(): Step<"done"> {
    return {
      title: t("Restart your node"),
      lines: [t("The easiest way is to unplug the power cable and plug it back in.")],
      picture: restart,
      main: ["done", t("I've done this")],
    };
  }
}
