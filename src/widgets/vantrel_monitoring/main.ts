import "./css/main.css";
import type { WidgetDefinition } from "../../runtime/widgets";
import { HelpInfo } from "./js/helpInfo";
import { MotionIndex } from "./js/index";
import { Tips } from "./js/tips";

const light = { viewType: "internalPage", colorStyle: "dark", cutoutBackground: "var(--ground)" } as const;

/** Motion that the Wi-Fi senses: live, in the history, and as alerts. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "index",
    views: {
      index: { View: MotionIndex, ...light, viewType: "page" },
      helpInfo: { View: HelpInfo, viewType: "internalPage" },
      tips: { View: Tips, ...light },
    },
  },
};

export default widget;
