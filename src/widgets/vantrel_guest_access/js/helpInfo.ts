import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { helpText } from "../../../partials/helpText";
import { t } from "../../../runtime/text/translate";

/** Explains guest access. */
export class HelpInfo extends PageBaseView {
  override viewName = "helpInfo";
  override headerText = "Help";

  override content() {
    return helpText(
      t("Guest Access"),
      ...t(
        "Guest access gives your visitors the internet without your own Wi-Fi password. They cannot see or reach the computers, external storage or connected devices of your network.<br><br>Here you can turn guest networks on and off, change their names and passwords, choose how many guest devices are allowed, and share the guest Wi-Fi by email or text message.",
      ).split("<br><br>"),
    );
  }
}
