import "./css/administration.css";
import "./css/nodeTree.css";
import "./css/support.css";
import type { WidgetDefinition } from "../../runtime/widgets";

/** Network administration: the router, its nodes, and the way to support. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "index",
    views: {},
  },
  laterViews: () => import("./js/laterViews"),
};

export default widget;
