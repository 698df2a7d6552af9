import type { WidgetDefinition } from "../../runtime/widgets";
import { Landing } from "./js/landing";

const widget: WidgetDefinition = {
  viewList: { defaultView: "index", views: { index: { View: Landing, viewType: "page" } } },
};

export default widget;
