import "./css/guestAccess.css";
import type { WidgetDefinition } from "../../runtime/widgets";
import { GuestAccess } from "./js/guestAccess";
import { GuestsOptions } from "./js/guestsOptions";
import { HelpInfo } from "./js/helpInfo";

/** A Wi-Fi for guests, apart from the home's own. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "index",
    views: {
      index: { View: GuestAccess, viewType: "page" },
      guestsOptions: { View: GuestsOptions, viewType: "internalPage" },
      helpInfo: { View: HelpInfo, viewType: "internalPage" },
    },
  },
};

export default widget;
