/*
 * Declares the typed paths of the page and its two inner screens, and merges them into `Screens`;
 * the DNS one takes a `model`.
 */
import type { LanSettingsModel } from "../../extensions/models/lanSettingsModel";
import { screen } from "../../runtime/screenPaths";

const screens = {
  vantrel_local_network_settings: screen(),
  "vantrel_local_network_settings/dnsMode": screen<{ model: LanSettingsModel }>(),
  "vantrel_local_network_settings/linkAggregation": screen(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
