import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { helpText } from "../../../partials/helpText";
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
    return helpText(t("Notifications"), explanation);
  }
}
