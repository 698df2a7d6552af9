import type { WidgetDefinition } from "../../runtime/widgets";
import { accountViews } from "./js/account/views";
import { finishViews } from "./js/finish/views";
import { childViews } from "./js/nodes/childViews";
import { lightViews } from "./js/nodes/lightViews";
import { plugInViews } from "./js/nodes/plugInViews";
import { oldNetworkViews } from "./js/oldNetwork/views";
import { permissionViews } from "./js/permissions/views";
import { view } from "./js/setupPage";
import { startViews } from "./js/start/views";
import { wifiViews } from "./js/wifi/views";
import "./css/setup.css";
import { lineViews } from "./js/line/views";

const cabling = () => import("./js/screenDriven/cabling");

/** From a node in its box to the dashboard. The machines in `shared/machines` choose the screens. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "index",
    views: {
      ...startViews,
      ...oldNetworkViews,
      ...permissionViews,
      ...plugInViews,
      ...accountViews,
      ...wifiViews,
      ...childViews,
      ...lightViews,
      ...finishViews,
      ...lineViews,
    },
  },
  lazyViews: {
    extraCable: async () => view((await cabling()).ExtraCable, "SET_343"),
    wanNotDetected: async () => view((await cabling()).WanNotDetected, "SET_150"),
    wanBehindRouter: async () => view((await cabling()).WanBehindRouter, "SET_160"),
    connectToNetworkInitial: async () =>
      view((await import("./js/screenDriven/connectToNetwork")).ConnectToNetwork),
    restartNode: async () => view((await import("./js/screenDriven/restartNode")).RestartNode),
    addPhoneNumber: async () => view((await import("./js/account/addPhoneNumber")).AddPhoneNumber),
  },
};

export default widget;
