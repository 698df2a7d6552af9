import "./css/internetSettings.css";
import type { WidgetDefinition } from "../../runtime/widgets";
import { AdditionalSettings } from "./js/additionalSettings";
import { ConnectionMode } from "./js/connectionMode";
import { HelpInfo } from "./js/helpInfo";
import { InternetSettings } from "./js/internetSettings";
import { Mtu } from "./js/mtu";
import { PptpAddress } from "./js/pptpAddress";
import { ConnectionTypeList, IPv6TypeList } from "./js/typeLists";

/** How the parent node reaches the internet. Only the first page writes to the router. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "index",
    views: {
      index: { View: InternetSettings, viewType: "page" },
      connectionTypeView: { View: ConnectionTypeList, viewType: "internalPage" },
      ipv6WanTypesView: { View: IPv6TypeList, viewType: "internalPage" },
      additionalSettingsView: { View: AdditionalSettings, viewType: "internalPage" },
      connectionModeView: { View: ConnectionMode, viewType: "internalPage" },
      pptpIPAddressView: { View: PptpAddress, viewType: "internalPage" },
      mtuView: { View: Mtu, viewType: "internalPage" },
      helpInfo: { View: HelpInfo, viewType: "internalPage" },
    },
  },
};

export default widget;
