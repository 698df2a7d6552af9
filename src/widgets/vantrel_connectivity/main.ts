import type { WidgetDefinition } from "../../runtime/widgets";
import { DeviceOffline } from "./js/deviceOffline";
import { ErrorNoData } from "./js/errorNoData";
import { LocalNotBehindRouter } from "./js/localNotBehindRouter";
import { Offline } from "./js/offline";
import { OfflineTroubleshooting } from "./js/offlineTroubleshooting";
import { RetryConnection } from "./js/retryConnection";
import { RouterRestart } from "./js/routerRestart";
import "./css/connectivity.css";

const look = { viewType: "internalPage", colorStyle: "dark", cutoutBackground: "#f2f5f6" } as const;

/** What the internet-connection machine shows when the router or the internet is gone. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "index",
    views: {
      offline: { View: Offline, ...look },
      errorNoData: { View: ErrorNoData, ...look },
      localNotBehindRouter: { View: LocalNotBehindRouter, ...look },
      offlineTroubleshooting: { View: OfflineTroubleshooting, ...look },
      retryConnection: { View: RetryConnection, ...look },
      routerRestart: { View: RouterRestart, ...look },
      deviceOffline: { View: DeviceOffline, ...look },
    },
  },
};

export default widget;
