import type { Radio } from "../../extensions/models/wireless/radio";
import { screen } from "../../runtime/screenPaths";
import type { OptionType } from "./js/advancedSettingsOptions";

const screens = {
  vantrel_wireless: screen(),
  "vantrel_wireless/advancedSettings": screen<{
    model: Radio | undefined;
    /** The screen before has saved something. */
    displaySuccessMsg?: boolean;
  }>(),
  "vantrel_wireless/advancedSettingsOptions": screen<{ model: Radio; optionType: OptionType }>(),
  "vantrel_wireless/security": screen<{ model: Radio }>(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
