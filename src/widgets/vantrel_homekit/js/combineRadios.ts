import { html } from "lit-html";
import { row } from "../../../partials/row";
import { t } from "../../../runtime/text/translate";
import type { Step } from "../../../shared/stepLayout";
import { StepPage } from "../../../shared/stepPage";

/** Shows a sample row and does nothing; no screen leads here. */
export class CombineRadios extends StepPage {
  override viewName = "combineRadios";
  readonly answers = {};

  step(): Step {
    return {
      title: t("Choose a Wi-Fi Name"),
      lines: [t("You'll be able to link your mesh router to Apple Home when we're done.")],
      body: html`<div class="card">${row({ title: "Vantrel00001", value: t("2.4GHz") })}</div>`,
    };
  }
}
