import cloudOff from "icon:cloud_off";
import { html } from "lit-html";
import { PageBaseView } from "../../../../extensions/views/pageBaseView";
import { icon } from "../../../../partials/icon";
import { t } from "../../../../runtime/text/translate";

/** A report did not reach the cloud. */
export class CloudError extends PageBaseView {
  override viewName = "cloudError";
  override restart = true;

  override beforeRender(): void {
    this.backButtonPath = this.options.backButtonPath;
  }

  override content() {
    return html`
      <div class="popupIcon">${icon(cloudOff)}</div>
      <h2 class="heading">${t("Well, this is embarrassing.")}</h2>
      <p>${t("Your report was not sent. Your message has been kept.")}</p>
      <p class="explanation">${t("Our engineers are working quickly to solve this issue. We're here to help.")}</p>
      <button class="button primary callUs">${t("Call us")}</button>
    `;
  }
}
