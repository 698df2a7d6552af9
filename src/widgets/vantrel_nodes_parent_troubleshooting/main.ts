import type { WidgetDefinition } from "../../runtime/widgets";
import { ContactISP } from "./js/contactISP";
import { ParentOffline } from "./js/index";

/** Brings back a parent node that the cloud cannot reach. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "index",
    views: {
      index: { View: ParentOffline, viewType: "page", colorStyle: "dark", screenId: "PNO_000" },
      contactISP: { View: ContactISP, viewType: "internalPage", colorStyle: "dark", screenId: "PNO_000" },
    },
  },
};

export default widget;
