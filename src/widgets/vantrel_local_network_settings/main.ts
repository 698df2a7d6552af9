import type { WidgetDefinition } from "../../runtime/widgets";
import { DnsModeList } from "./js/dnsMode";
import { LinkAggregation } from "./js/linkAggregation";
import { LocalNetwork } from "./js/localNetwork";

/** The router's own address, and what its DHCP server hands to the devices. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "index",
    views: {
      index: { View: LocalNetwork, viewType: "page" },
      dnsMode: { View: DnsModeList, viewType: "internalPage" },
      linkAggregation: { View: LinkAggregation, viewType: "internalPage" },
    },
  },
};

export default widget;
