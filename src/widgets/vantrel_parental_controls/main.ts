import "./css/main.css";
import type { WidgetDefinition } from "../../runtime/widgets";
import { takeOverOldStores } from "../../shared/dbManager";
import { DeviceHandle } from "./js/deviceHandle";
import { ParentalControls } from "./js/index";

const purple = { viewType: "internalPage", cutoutBackground: "var(--parental)" } as const;

/** When each device may use the internet, and for what. */
const widget: WidgetDefinition = {
  init: takeOverOldStores,
  viewList: {
    defaultView: "index",
    views: {
      index: { View: ParentalControls, viewType: "page", colorStyle: "dark", cutoutBackground: "none" },
      deviceHandle: { View: DeviceHandle, ...purple },
    },
  },
  laterViews: () => import("./js/laterViews"),
};

export default widget;
