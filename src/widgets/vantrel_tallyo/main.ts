import "./css/news.css";
import type { WidgetDefinition } from "../../runtime/widgets";
import { News } from "./js/index";

/** The maker's news. */
const widget: WidgetDefinition = {
  viewList: { defaultView: "index", views: { index: { View: News, viewType: "page" } } },
};

export default widget;
