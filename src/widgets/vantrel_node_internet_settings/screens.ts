import type { iPv6SettingsModel } from "../../extensions/models/routerAdminModel";
import type { MacAddressSettings, WanSettingsModel } from "../../extensions/models/WANSettingsModel";
import { screen } from "../../runtime/screenPaths";

type Wan = { model: WanSettingsModel };
type IPv6 = typeof iPv6SettingsModel;

const screens = {
  vantrel_node_internet_settings: screen(),
  "vantrel_node_internet_settings/connectionTypeView": screen<Wan & { ipv6: IPv6 }>(),
  "vantrel_node_internet_settings/ipv6WanTypesView": screen<{ model: IPv6; wan: WanSettingsModel }>(),
  "vantrel_node_internet_settings/additionalSettingsView": screen<Wan & { macAddress: MacAddressSettings }>(),
  "vantrel_node_internet_settings/connectionModeView": screen<Wan>(),
  "vantrel_node_internet_settings/pptpIPAddressView": screen<Wan>(),
  "vantrel_node_internet_settings/mtuView": screen<Wan>(),
  "vantrel_node_internet_settings/helpInfo": screen(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
