/*
 * Maps the names of the screens behind the Wi-Fi page to the classes that draw them, and brings in
 * their stylesheet simply by being imported. Each one is registered as an internal page.
 */
import "../css/features.css";
import type { ViewList } from "../../../runtime/screens";
import { AdvancedSettings } from "./advancedSettings";
import { AdvancedSettingsOptions } from "./advancedSettingsOptions";
import { BandSteeringMode } from "./bandSteeringMode";
import { ChannelDetails } from "./channelDetails";
import { ChannelOptimizer } from "./channelOptimizer";
import { ChannelOptimizerResult } from "./channelOptimizerResult";
import { DfsPage } from "./dfs";
import { HelpInfo } from "./helpInfo";
import { MloPage } from "./mlo";
import { Security } from "./security";
import { WpsPage } from "./wps";
import { WpsPin } from "./wpsPin";

/** Every screen behind the Wi-Fi page */
const views: ViewList["views"] = {
  advancedSettings: { View: AdvancedSettings, viewType: "internalPage" },
  advancedSettingsOptions: { View: AdvancedSettingsOptions, viewType: "internalPage" },
  security: { View: Security, viewType: "internalPage" },
  bandSteeringMode: { View: BandSteeringMode, viewType: "internalPage" },
  dfs: { View: DfsPage, viewType: "internalPage" },
  mlo: { View: MloPage, viewType: "internalPage" },
  wps: { View: WpsPage, viewType: "internalPage" },
  wpsPin: { View: WpsPin, viewType: "internalPage" },
  helpInfo: { View: HelpInfo, viewType: "internalPage" },
  channelOptimizer: { View: ChannelOptimizer, viewType: "internalPage" },
  channelOptimizerResult: { View: ChannelOptimizerResult, viewType: "internalPage" },
  channelDetails: { View: ChannelDetails, viewType: "internalPage" },
};

/**
 * The keys are part of the app's paths: `wps` is opened as `vantrel_wireless/wps`, and
 * `advancedSettings` likewise. Renaming a key therefore means changing every place that opens the
 * screen by its path. A new screen needs an entry here to be reached in this way.
 */
export default views;
