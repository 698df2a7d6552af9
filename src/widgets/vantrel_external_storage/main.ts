import type { WidgetDefinition } from "../../runtime/widgets";
import { Authentication } from "./js/authentication";
import { HelpInfo } from "./js/helpInfo";
import { ExternalStorage } from "./js/index";
import { NetworkFileSharing } from "./js/networkFileSharing";

/** The USB drives of the network, and who may open them. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "index",
    views: {
      index: { View: ExternalStorage, viewType: "page" },
      authentication: { View: Authentication, viewType: "internalPage" },
      helpInfo: { View: HelpInfo, viewType: "internalPage" },
      networkFileSharing: { View: NetworkFileSharing, viewType: "internalPage" },
    },
  },
};

export default widget;
