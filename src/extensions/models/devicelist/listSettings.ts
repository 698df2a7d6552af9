import { create } from "../../../runtime/create";
import { parentalControlSettings } from "../parentalControls/settings";
import { qosSettingsModel } from "../qos";
import { timeZoneModel } from "../routerAdminModel";
import { Transaction } from "../transaction";

/** The settings of which the device list shows something */
class ListSettings extends Transaction {
  override canDoWithout = true;
  override modelArray = () => {
    parentalControlSettings.chooseActions();
    const hasQos = ["/qos/QoS", "/gamingprioritization/GamingPrioritization"].some((service) =>
      this.vrex.isServiceSupported(service),
    );
    return [parentalControlSettings, ...(hasQos ? [qosSettingsModel] : []), timeZoneModel];
  };
}

export const listSettings = create(ListSettings);
