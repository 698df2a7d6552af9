import "./css/debug.css";
import type { WidgetDefinition } from "../../runtime/widgets";
import { Debug } from "./js/index";

/** For testers: what the app knows about the phone, and a forced language. */
const widget: WidgetDefinition = {
  viewList: { defaultView: "index", views: { index: { View: Debug, viewType: "page" } } },
};

export default widget;
