/*
 * Maps the view names of the prioritization widget to their classes and tells the runtime which
 * one is the default. That is appPriority, the only view of type page; index is an ordinary inner
 * screen here, reached by its own name. The names have to match the paths declared in screens.ts.
 */
import "./css/prioritization.css";
import type { WidgetDefinition } from "../../runtime/widgets";
import { AddDevices } from "./js/addDevices";
import { AppPriority } from "./js/appPriority";
import { HelpInfo } from "./js/helpInfo";
import { ManualSpeedTest } from "./js/manualSpeedTest";
import { PriorityByDevice } from "./js/priorityByDevice";
import { VideoCalls } from "./js/videoCalls";

/** Whose traffic goes first: that of chosen devices, or video calls. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "appPriority",
    views: {
      appPriority: { View: AppPriority, viewType: "page" },
      index: { View: PriorityByDevice, viewType: "internalPage" },
      videoCalls: { View: VideoCalls, viewType: "internalPage" },
      prioritizeDevices: { View: AddDevices, viewType: "internalPage" },
      helpInfo: { View: HelpInfo, viewType: "internalPage" },
      manualSpeedTest: { View: ManualSpeedTest, viewType: "internalPage" },
    },
  },
};

export default widget;
