import type { WidgetDefinition } from "../../runtime/widgets";
import { AddDevice } from "./js/addDevice";
import { SetupSelection, TurnOffDfs } from "./js/addingChild";
import { MultipleNetworks } from "./js/multipleNetworks";
import { FactoryResetSystem, ReplaceSystemInfo } from "./js/replacingParent";

const look = { viewType: "internalPage", colorStyle: "dark", cutoutBackground: "#f2f5f6" } as const;

/** A signed-in user chooses what to set up. The setup machine takes over from there. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "addDevice",
    views: {
      addDevice: { View: AddDevice, ...look, viewType: "page" },
      setupSelection: { View: SetupSelection, ...look },
      turnOffDfs: { View: TurnOffDfs, ...look },
      replaceSystemInfo: { View: ReplaceSystemInfo, ...look },
      factoryResetSystem: { View: FactoryResetSystem, ...look, holds: "alerts" },
      multipleNetworks: { View: MultipleNetworks, ...look },
    },
  },
};

export default widget;
