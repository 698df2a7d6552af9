import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { helpText } from "../../../partials/helpText";
import { t } from "../../../runtime/text/translate";

/** Explains the dashboard; opened from the help centre. */
export class HelpInfo extends PageBaseView {
  override viewName = "helpInfo";
  override headerText = "Help";

  override content() {
    const paragraphs = this.sandbox.connectivity.isNodesRouter
      ? [
          t(
            "The Dashboard shows whether your network is online and how many devices use it. Tiles for your nodes, Wi-Fi, guest access and other features give you a quick status and lead to each feature.",
          ),
        ]
      : [
          t("The Dashboard shows whether your network is online and how many devices use it."),
          t("Each tile gives you the quick status of a feature. Tap it to open the feature."),
        ];
    return helpText(t("Dashboard"), ...paragraphs);
  }
}
