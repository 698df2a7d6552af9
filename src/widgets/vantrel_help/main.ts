import "./css/help.css";
import type { WidgetDefinition } from "../../runtime/widgets";
import { About } from "./js/about";
import { HelpCenter } from "./js/index";
import { Legal } from "./js/legal";
import { PrivacyPledge } from "./js/privacyPledge";

const inner = { viewType: "internalPage", cutoutBackground: "none" } as const;

/** Help articles, and what the maker says about itself. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "index",
    views: {
      index: { View: HelpCenter, viewType: "page", colorStyle: "dark", cutoutBackground: "#e6e9eb" },
      about: { View: About, ...inner },
      legal: { View: Legal, ...inner, colorStyle: "dark" },
      privacyPledge: { View: PrivacyPledge, ...inner, colorStyle: "dark" },
    },
  },
};

export default widget;
