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
    addPhoneNumber: async () => view((await import("./js/account/addPhoneNumber")).AddPhoneNumber),
  },
};

export default widget;
