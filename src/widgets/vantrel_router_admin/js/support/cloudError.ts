/*
 * Shown by the report page when an upload fails, with a button for calling support.
 */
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
    // The report page hands over its own back target or, if it has none, its own path. In the
    // second case going back returns to the message, which is filled in again from storage.
    this.backButtonPath = this.options.backButtonPath;
  }

  override content() {
    return html`
      <div class="disc large">${icon(cloudOff)}</div>
      <h1 class="claim">${t("Well, this is embarrassing.")}</h1>
      <p class="subline">${t("Your report was not sent. Your message has been kept.")}</p>
      <p class="subline">${t("Our engineers are working quickly to solve this issue. We're here to help.")}</p>
    `;
  }

  override footer() {
    return html`<footer><button class="button primary callUs">${t("Call us")}</button></footer>`;
  }
}
