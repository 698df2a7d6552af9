import type { WidgetDefinition } from "../../runtime/widgets";
import { HelpInfo } from "./js/helpInfo";
import { AdvancedSettings } from "./js/index";

/** The help that the advanced settings share. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "index",
    views: {
      index: { View: AdvancedSettings, viewType: "page" },
      helpInfo: { View: HelpInfo, viewType: "internalPage" },
    },
  },
};

export default widget;
