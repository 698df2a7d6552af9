/*
 * Shows a help text about Mobile Gaming that names how many devices can be given it.
 */
import { qosSettingsModel } from "../../../extensions/models/qos";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { helpText } from "../../../partials/helpText";
import { t } from "../../../runtime/text/translate";
import { limit } from "./entries";

/** Explains priority on a gaming router. */
export class HelpInfo extends PageBaseView {
  override viewName = "helpInfoSubPage";
  override headerText = "Help";
  override restart = true;

  override content() {
    // The router's own number comes first: with 5 the text says "up to 5 phones". The limit of 3
    // stands in just when the setting is null or undefined, so a 0 would be shown as 0.
    const maxPrioritizedDevices = qosSettingsModel.get("maxPrioritizedDevices") ?? limit;
    return helpText(
      t("Mobile Gaming"),
      t(
        "Mobile Gaming assigns the highest priority to traffic to and from specific devices. This reduces lag so gaming is smoother, faster, and less lethal - at least to you. You can assign Mobile Gaming to up to {maxPrioritizedDevices} phones or tablets on your WiFi.",
        { maxPrioritizedDevices },
      ),
      t(
        "We use WMM (Wi-Fi multimedia) to sort all network traffic into categories based on how time-critical the data is. Voice applications get the highest priority. When you assign Mobile Gaming to a device, all traffic to and from the device is then considered voice traffic.",
      ),
    );
  }
}
