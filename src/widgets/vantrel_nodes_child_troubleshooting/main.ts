import "./css/childTroubleshooting.css";
import type { WidgetDefinition } from "../../runtime/widgets";
import { ChildOffline } from "./js/index";
import { TroubleSolution } from "./js/troubleSolution";

const look = { colorStyle: "dark", holds: "notifications" } as const;

/** Brings an offline child node back, or removes it from the network. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "index",
    views: {
      index: { View: ChildOffline, viewType: "page", ...look },
      troubleSolution: { View: TroubleSolution, viewType: "internalPage", ...look, screenId: "CNO_010" },
    },
  },
};

export default widget;
