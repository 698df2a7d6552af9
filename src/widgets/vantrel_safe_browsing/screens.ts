import type { LanSettingsModel } from "../../extensions/models/lanSettingsModel";
import { screen } from "../../runtime/screenPaths";

interface Options {
  /** The local network page's draft: that page will save the choice itself. */
  fromNetworkSettings?: LanSettingsModel;
}

const screens = { vantrel_safe_browsing: screen<Options>() };

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
