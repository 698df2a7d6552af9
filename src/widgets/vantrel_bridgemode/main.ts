import type { WidgetDefinition } from "../../runtime/widgets";
import { Unavailable } from "./js/unavailable";

/** What the app shows in place of the features that rest while another router does the router's work. */
const widget: WidgetDefinition = {
  viewList: {
    // No view answers to the widget's bare name.
    defaultView: "IndexView",
    views: { index: { View: Unavailable, viewType: "page" } },
  },
};

export default widget;
