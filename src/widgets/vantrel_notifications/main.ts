/*
 * Defines the widget for the runtime: the settings page is the default view, a help page stands
 * beside it, and importing it loads the styles.
 */
import "./css/notifications.css";
import type { WidgetDefinition } from "../../runtime/widgets";
import { NotificationSettings } from "./js";
import { HelpInfo } from "./js/helpInfo";

/** Which notifications this phone gets for the signed-in network. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "index",
    views: {
      index: { View: NotificationSettings, viewType: "page" },
      helpInfo: { View: HelpInfo, viewType: "internalPage" },
    },
  },
};

export default widget;
