import "./css/speedTest.css";
import type { WidgetDefinition } from "../../runtime/widgets";
import { HelpInfo } from "./js/helpInfo";
import { Intro } from "./js/intro";
import { IntroThirdParty } from "./js/introThirdParty";
import { Selection } from "./js/selection";
import { SpeedCheck } from "./js/speedCheck";

/** How fast the internet is: measured by the router, or by a web page on the phone. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "index",
    views: {
      index: { View: SpeedCheck, viewType: "page" },
      helpInfo: { View: HelpInfo, viewType: "internalPage" },
      intro: { View: Intro, viewType: "internalPage" },
      introThirdParty: { View: IntroThirdParty, viewType: "internalPage" },
      selection: { View: Selection, viewType: "internalPage" },
    },
  },
};

export default widget;
