/*
 * A help screen with fixed text: content passes a title and one paragraph through t and leaves the
 * layout to helpText. It keeps no state and handles no events of its own.
 */
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { helpText } from "../../../partials/helpText";
import { t } from "../../../runtime/text/translate";

export class HelpInfo extends PageBaseView {
  override viewName = "helpInfo";
  override headerText = "Help";

  override content() {
    return helpText(
      t("Devices"),
      t(
        "Devices gives you a snapshot of your home network(s). See all devices connected to your networks, as well as those that used to be connected. Tap a device to see specific device identification information, and to customize how the device appears in Vantrel Skylane.",
      ),
    );
  }
}
