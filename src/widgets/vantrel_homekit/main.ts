import "./css/homekit.css";
import type { WidgetDefinition } from "../../runtime/widgets";
import { ChooseHome } from "./js/chooseHome";
import { CombineRadios } from "./js/combineRadios";
import { EnableHomekit } from "./js/enableHomekit";

/** Links the router to a Home of Apple's Home app. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "enableHomekit",
    views: {
      enableHomekit: { View: EnableHomekit, viewType: "page", colorStyle: "dark" },
      chooseHome: { View: ChooseHome, viewType: "internalPage", colorStyle: "dark" },
      combineRadios: { View: CombineRadios, viewType: "internalPage", colorStyle: "dark" },
    },
  },
};

export default widget;
