import "./css/landing.css";
import type { ViewListEntry } from "../../runtime/screens";
import type { WidgetDefinition } from "../../runtime/widgets";
import { NodesLoginView } from "./js/nodesLogin";

const landing: ViewListEntry = { View: NodesLoginView, viewType: "page", cutoutBackground: "none" };

/** Every screen before somebody is signed in. The first one comes alone, so that it is there at once. */
const widget: WidgetDefinition = {
  viewList: { defaultView: "nodesLogin", views: { nodesLogin: landing, nativeSetup: landing } },
  laterViews: () => import("./js/viewList"),
};

export default widget;
