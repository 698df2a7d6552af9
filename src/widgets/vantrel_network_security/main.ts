import "./css/networkSecurity.css";
import type { WidgetDefinition } from "../../runtime/widgets";
import { MaliciousWebsitesDetails, NetworkThreatsDetails } from "./js/logs";
import { NetworkSecurity } from "./js/networkSecurity";
import { NetworkSecuritySettings } from "./js/networkSecuritySettings";

const light = { colorStyle: "dark", cutoutBackground: "var(--ground)" } as const;

/** The attacks and malicious websites that the router has stopped. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "networkSecurity",
    views: {
      networkSecurity: { View: NetworkSecurity, viewType: "page", ...light },
      networkSecuritySettings: { View: NetworkSecuritySettings, viewType: "internalPage", ...light },
      networkThreatsDetails: { View: NetworkThreatsDetails, viewType: "internalPage", ...light },
      maliciousWebsitesDetails: { View: MaliciousWebsitesDetails, viewType: "internalPage", ...light },
    },
  },
};

export default widget;
