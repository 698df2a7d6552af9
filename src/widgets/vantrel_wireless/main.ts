import "./css/wireless.css";
import type { WidgetDefinition } from "../../runtime/widgets";
import { WirelessPage } from "./js/wirelessPage";

/** The router's Wi-Fi: names and passwords first, everything else a step further. */
const widget: WidgetDefinition = {
  viewList: { defaultView: "index", views: { index: { View: WirelessPage, viewType: "page" } } },
  laterViews: () => import("./js/viewList"),
};

export default widget;
