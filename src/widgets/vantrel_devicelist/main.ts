/*
 * Defines the device list widget for the runtime: its views by short name, the one that opens by
 * default, and what happens at the start. The names are the second half of paths such as
 * vantrel_devicelist/offline. Once the app is idle, init emits preloadViews with the widget's own
 * name, so drawing ahead does not hold up the start.
 */
import "./css/devicelist.css";
import { whenIdle } from "../../runtime/idle";
import type { WidgetDefinition } from "../../runtime/widgets";
import { DeviceDetail } from "./js/detail";
import { EditDeviceIcon } from "./js/editDeviceIcon";
import { HelpInfo } from "./js/helpInfo";
import { DeviceList } from "./js/list";
import { OfflineDevices } from "./js/offline";
import { ReservedAddress } from "./js/reserved";

/** The devices of the home */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "list",
    views: {
      list: { View: DeviceList, viewType: "page" },
      detail: { View: DeviceDetail, viewType: "internalPage" },
      editDeviceIcon: { View: EditDeviceIcon, viewType: "internalPage" },
      offline: { View: OfflineDevices, viewType: "internalPage" },
      reserved: { View: ReservedAddress, viewType: "internalPage" },
      helpInfo: { View: HelpInfo, viewType: "internalPage" },
    },
  },
  /** The list is what people open most: it is drawn ahead of time. */
  init: ({ globalEvent, name }) => whenIdle(() => globalEvent.emit("preloadViews", [name])),
};

export default widget;
