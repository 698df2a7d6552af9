import type { WidgetDefinition } from "../../runtime/widgets";
import { HomeDeviceDetails } from "./js/device";
import { HomeDevices } from "./js/index";

/** For developers: proves the road from a screen through the phone to the router. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "index",
    views: {
      index: { View: HomeDevices, viewType: "page" },
      device: { View: HomeDeviceDetails, viewType: "internalPage" },
    },
  },
};

export default widget;
