/*
 * Describes the widget to the app: which class draws each view, how the view is framed, and what
 * runs at its start. The classes imported here are loaded together with the widget, while a
 * further module with views waits behind a function.
 */
import "./css/main.css";
import type { WidgetDefinition } from "../../runtime/widgets";
import { takeOverOldStores } from "../../shared/dbManager";
import { AdjacentSchedules } from "./js/adjacentSchedules";
import { DeviceHandle } from "./js/deviceHandle";
import { DevicePicker } from "./js/deviceList";
import { EditSchedule } from "./js/editSchedule";
import { ParentalControls } from "./js/index";
import { PreviousSchedules } from "./js/previousSchedules";
import { ScheduledPause } from "./js/scheduledPause";

/**
 * Shared by the three views that spread it. Without `as const` the type of `viewType` would widen
 * to string and lose its literal value.
 */
const purple = { viewType: "internalPage", cutoutBackground: "var(--parental)" } as const;

/** When each device may use the internet, and for what. */
const widget: WidgetDefinition = {
  init: takeOverOldStores,
  viewList: {
    defaultView: "index",
    views: {
      index: { View: ParentalControls, viewType: "page", colorStyle: "dark", cutoutBackground: "none" },
      deviceList: {
        View: DevicePicker,
        viewType: "internalPage",
        colorStyle: "dark",
        cutoutBackground: "none",
      },
      deviceHandle: { View: DeviceHandle, ...purple },
      scheduledPause: { View: ScheduledPause, ...purple },
      editSchedule: { View: EditSchedule, ...purple },
      previousSchedules: { View: PreviousSchedules, viewType: "internalPage", colorStyle: "dark" },
      adjacentSchedules: { View: AdjacentSchedules, viewType: "internalPage", colorStyle: "dark" },
    },
  },
  // The import starts only when this function is called, so loading the widget does not wait for
  // that module.
  laterViews: () => import("./js/laterViews"),
};

export default widget;
