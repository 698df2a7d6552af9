import { html } from "lit-html";
import { getPictureByModelNumber } from "../../../extensions/productConfig/pictures";
import { globalEvent } from "../../../runtime/globalEvent";
import { navigate } from "../../../runtime/navigate";
import { session } from "../../../runtime/store";
import { t } from "../../../runtime/text/translate";
import type { Step } from "../../../shared/stepLayout";
import { StepPage } from "../../../shared/stepPage";
import { ripples } from "../../../shared/troubleshooting/ripples";

/** The first sign-in after a router's setup ends here. */
export class SuccessSetup extends StepPage<"ok"> {
  readonly answers = { ok: () => navigate("vantrel_homescreen", { replace: true }) };

  step(): Step<"ok"> {
    const picture = getPictureByModelNumber(this.sandbox.productConfig.modelNumber);
    return {
      leave: undefined,
      title: t("Your Wi-Fi is ready"),
      lines: [t("The Internet Awaits")],
      body: ripples(picture),
      note: html`<p>${t(
        "Use the app anytime to get a snapshot of your network, or for a quick way to change how your devices use Wi-Fi.",
      )}</p>`,
      main: ["ok", t("OK")],
    };
  }

  override afterOpen(): void {
    globalEvent.emit("notifications.confirmOrTriggerInit");
    session.remove("setupResuming");
  }

  /** The screens before this one belong to a setup that is over. */
  override backButtonCallback(): void {
    this.answers.ok();
  }
}
