import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { helpText } from "../../../partials/helpText";
import { t } from "../../../runtime/text/translate";

/** Explains the internet settings. */
export class HelpInfo extends PageBaseView {
  override viewName = "helpInfoSubPage";
  override headerText = "Help";

  override content() {
    return helpText(
      t("Internet Settings"),
      t(
        "Internet Settings allows you to configure your system to work with your internet connection. Your system ships with the most common settings and several settings are configured during setup. You may never have to change any of these settings. If you do need to change them, contact your Internet Service Provider (ISP) if you need assistance.",
      ),
    );
  }
}
