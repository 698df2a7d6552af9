import { create } from "../../runtime/create";
import type { WidgetDefinition } from "../../runtime/widgets";
import { SideMenu } from "./js/sideMenu";

/** The side menu. It has no screen: it stands beside the pages for as long as the app runs. */
const widget: WidgetDefinition = {
  viewList: { defaultView: "", views: {} },
  init(sandbox) {
    // The iPhone's host may draw a menu of its own.
    if (sandbox.nativeCommunicationsManager.getVersion()) return;
    const menu = create(SideMenu, { sandbox });
    document.getElementById("startWidget")?.prepend(menu.el);
  },
};

export default widget;
