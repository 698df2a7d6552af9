import type { WidgetDefinition } from "../../runtime/widgets";
import { lineViews } from "./js/line/views";

/** From a node in its box to the dashboard. The machines in `shared/machines` choose the screens. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "index",
    views: { ...lineViews },
  },
};

export default widget;
