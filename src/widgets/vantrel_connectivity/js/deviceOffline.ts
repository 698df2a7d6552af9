import cloudOff from "icon:cloud_off";
import { notice } from "../../../extensions/connectivity/overlays/notice";
import { t } from "../../../runtime/text/translate";
import { action, actions, ConnectivityPage } from "./connectivityPage";

/** Neither the router nor the cloud is in reach: it is rather the phone. */
export class DeviceOffline extends ConnectivityPage {
  override viewName = "deviceOffline";

  override content() {
    return notice(
      cloudOff,
      t("Your device may not have internet access."),
      t("Check the Wi-Fi and data settings on your device."),
    );
  }

  override footer() {
    const { isBusy } = this;
    return actions(action("NEXT", t("Check connection"), { isMain: true, waits: true, isBusy }));
  }
}
