import { html } from "lit-html";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { row } from "../../../partials/row";
import { t } from "../../../runtime/text/translate";

export class HelpInfo extends PageBaseView {
  override viewName = "helpInfo";
  override headerText = "Help";
  override restart = true;

  override content() {
    const explanation = this.sandbox.connectivity.isNode()
      ? t("Tell the app to notify you when nodes are offline.")
      : t(
          "Tell your router to send you notifications regarding the status of your Wi-Fi network. Get the heads up when things aren't working.",
        );
    return html`
      <h2 class="sectionTitle">${t("Notifications")}</h2>
      <div class="card">${row({ title: explanation })}</div>
    `;
  }
}
