import "./css/safeBrowsing.css";
import type { WidgetDefinition } from "../../runtime/widgets";
import { SafeBrowsing } from "./js/safeBrowsing";

/** A DNS filter for every device of the network. */
const widget: WidgetDefinition = {
  viewList: { defaultView: "index", views: { index: { View: SafeBrowsing, viewType: "page" } } },
};

export default widget;
