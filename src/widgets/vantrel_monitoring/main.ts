import "./css/main.css";
import type { WidgetDefinition } from "../../runtime/widgets";
import { HelpInfo } from "./js/helpInfo";
import { MotionIndex } from "./js/index";
import { Tips } from "./js/tips";

const light = { viewType: "internalPage", colorStyle: "dark", cutoutBackground: "var(--ground)" } as const;

/** Motion that the Wi-Fi senses: live, in the history, and as alerts. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "index",
    views: {
      index: { View: MotionIndex, ...light, viewType: "page" },
      helpInfo: { View: HelpInfo, viewType: "internalPage" },
      tips: { View: Tips, ...light },
    },
  },
  lazyViews: {
    historical: async () => ({ View: (await import("./js/history/historical")).Historical, ...light }),
    calendar: async () => ({ View: (await import("./js/history/calendar")).Calendar, ...light }),
    settings: async () => ({ View: (await import("./js/settings/settings")).Settings, ...light }),
    sensitivity: async () => ({ View: (await import("./js/settings/sensitivity")).Sensitivity, ...light }),
    scheduleList: async () => ({
      View: (await import("./js/schedules/scheduleList")).ScheduleList,
      ...light,
    }),
    scheduleEdit: async () => ({
      View: (await import("./js/schedules/scheduleEdit")).ScheduleEdit,
      ...light,
    }),
    manageDevices: async () => ({
      View: (await import("./js/devices/manageDevices")).ManageDevices,
      ...light,
    }),
    deviceList: async () => ({ View: (await import("./js/devices/deviceList")).DeviceList, ...light }),
    addDeviceTips: async () => ({
      View: (await import("./js/devices/addDeviceTips")).AddDeviceTips,
      ...light,
    }),
    addDeviceHelp: async () => ({
      View: (await import("./js/devices/addDeviceHelp")).AddDeviceHelp,
      ...light,
    }),
    addDevicesIntroOneNode: async () => ({
      View: (await import("./js/devices/addDevicesIntro")).AddDevicesIntroOneNode,
      ...light,
    }),
    lonelyDevice: async () => ({ View: (await import("./js/devices/lonelyDevice")).LonelyDevice, ...light }),
  },
};

export default widget;
