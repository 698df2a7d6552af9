/*
 * Maps each view path of the Wi-Fi widget to the options its screen takes, and adds the map to the
 * app-wide list of screens. The type argument of a screen() call carries the options, and a call
 * without one declares none. The module augmentation below makes these paths and their types known
 * wherever Screens is used.
 */
import type { BandSteeringSettings } from "../../extensions/models/wireless/bandSteering";
import type { Radio } from "../../extensions/models/wireless/radio";
import { screen } from "../../runtime/screenPaths";
import type { OptionType } from "./js/advancedSettingsOptions";
import type { NodeResult } from "./js/channelUtil";

const screens = {
  vantrel_wireless: screen(),
  "vantrel_wireless/advancedSettings": screen<{
    /**
     * The key must be present even when no radio is at hand, while displaySuccessMsg may be left
     * out.
     */
    model: Radio | undefined;
    /** The screen before has saved something. */
    displaySuccessMsg?: boolean;
  }>(),
  "vantrel_wireless/advancedSettingsOptions": screen<{ model: Radio; optionType: OptionType }>(),
  "vantrel_wireless/security": screen<{ model: Radio }>(),
  "vantrel_wireless/bandSteeringMode": screen<{ model: BandSteeringSettings }>(),
  "vantrel_wireless/dfs": screen(),
  "vantrel_wireless/mlo": screen(),
  "vantrel_wireless/wps": screen<{
    /** A device has just joined by its PIN. */
    wpsPinSuccess?: boolean;
  }>(),
  "vantrel_wireless/wpsPin": screen(),
  "vantrel_wireless/helpInfo": screen<{ helpOption?: "advancedSettings" }>(),
  "vantrel_wireless/channelOptimizer": screen<{ troubleshooting?: boolean }>(),
  "vantrel_wireless/channelOptimizerResult": screen<{
    selectedChannels: NodeResult[];
    isTroubleshooting: boolean;
  }>(),
  "vantrel_wireless/channelDetails": screen<{ selectedChannels: NodeResult[] }>(),
};

/**
 * An interface cannot extend a typeof query directly, so the inferred type needs a name first.
 */
type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
