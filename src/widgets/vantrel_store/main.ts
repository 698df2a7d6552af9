import "./css/store.css";
import type { WidgetDefinition } from "../../runtime/widgets";
import { Store } from "./js/index";

/** A shop window for one product. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "index",
    views: { index: { View: Store, viewType: "page", colorStyle: "dark", cutoutBackground: "none" } },
  },
};

export default widget;
