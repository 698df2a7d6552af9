import "./css/setup.css";
import type { WidgetDefinition } from "../../runtime/widgets";
import { SuccessSetup } from "./js/successSetup";
import { UnconfiguredRouter } from "./js/unconfiguredRouter";

const look = { viewType: "internalPage", colorStyle: "dark", cutoutBackground: "#f2f5f6" } as const;

/** An older router is set up in its own web wizard, which the app opens and follows. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "unconfiguredRouter",
    views: {
      unconfiguredRouter: { View: UnconfiguredRouter, ...look },
      successSetup: { View: SuccessSetup, ...look },
    },
  },
};

export default widget;
