import type { WidgetDefinition } from "../../runtime/widgets";
import { HelpInfo } from "./js/helpInfo";
import { Homescreen } from "./js/homescreen";

/** Where every sign-in ends: how the home is, and the way to each feature. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "homescreen",
    views: {
      homescreen: { View: Homescreen, viewType: "page" },
      helpInfo: { View: HelpInfo, viewType: "internalPage" },
      internetSlow: { View: Homescreen, viewType: "page" },
    },
  },
};

export default widget;
