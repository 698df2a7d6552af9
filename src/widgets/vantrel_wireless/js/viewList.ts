import type { ViewList } from "../../../runtime/screens";
import { AdvancedSettings } from "./advancedSettings";
import { AdvancedSettingsOptions } from "./advancedSettingsOptions";
import { Security } from "./security";

/** The settings of one radio, and the lists that belong to them */
const views: ViewList["views"] = {
  advancedSettings: { View: AdvancedSettings, viewType: "internalPage" },
  advancedSettingsOptions: { View: AdvancedSettingsOptions, viewType: "internalPage" },
  security: { View: Security, viewType: "internalPage" },
};

export default views;
