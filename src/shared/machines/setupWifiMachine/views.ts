/*
 * Assigns screens to the states of the Wi-Fi machine. The two states that save or transfer all
 * settings name no screen, but are marked to ignore connection errors.
 */
import type { Views } from "../machineViewManager";
import type { SetupContext } from "../setup/context";
import type { State } from "./table";

export const views: Views<SetupContext, State> = {
  enterWifiSettings: { screen: "wifiSettings" },
  enterWifiSettingsError: { screen: "wifiSettings/transferError" },
  retry: { screen: "wifiSettings" },
  getRadioInfo: { screen: "newNodeConnect" },
  setWifiSettings: { screen: "newNodeConnect" },
  saveWifiSettings: { screen: "newNodeConnect" },
  saveAllSettings: { ignoresConnectionErrors: true },
  transferAllSettings: { ignoresConnectionErrors: true },
};
