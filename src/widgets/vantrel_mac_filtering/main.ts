/*
 * Registers the filter's screens under the names that their paths use. The main screen is the
 * default one and leads to the other two, the mode list and the device picker, while editing.
 */
import "./css/macFiltering.css";
import type { WidgetDefinition } from "../../runtime/widgets";
import { DeviceListView } from "./js/deviceListView";
import { MacFilter } from "./js/macFilter";
import { MacFilterModeView } from "./js/macFilterModeView";

/** Which devices may join the Wi-Fi, by their MAC addresses. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "index",
    views: {
      index: { View: MacFilter, viewType: "page" },
      macFilterModeView: { View: MacFilterModeView, viewType: "internalPage" },
      deviceListView: { View: DeviceListView, viewType: "internalPage" },
    },
  },
};

export default widget;
