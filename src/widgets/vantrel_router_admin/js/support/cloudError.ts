import cloudOff from "icon:cloud_off";
import { html } from "lit-html";
import { icon } from "../../../../partials/icon";
import { t } from "../../../../runtime/text/translate";
import type { Step } from "../../../../shared/stepLayout";
import { StepPage } from "../../../../shared/stepPage";

/** A report did not reach the cloud. */
export class CloudError extends StepPage<"CALL"> {
  override viewName = "cloudError";
  readonly answers = { CALL: () => this.callUs() };

  override beforeRender(): void {
    this.backButtonPath = this.options.backButtonPath;
  }

  step(): Step<"CALL"> {
    return {
      lead: html`<div class="disc large">${icon(cloudOff)}</div>`,
      title: t("Well, this is embarrassing."),
      lines: [
        t("Your report was not sent. Your message has been kept."),
        t("Our engineers are working quickly to solve this issue. We're here to help."),
      ],
      main: ["CALL", t("Call us")],
    };
  }
}
