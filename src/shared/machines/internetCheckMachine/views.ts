/*
 * Pairs the states of the internet check with what the user sees. When a state is entered, the
 * view manager looks up its row here, opens the screen under `vantrel_nodes_setup/` and ties the
 * back key to this machine. Two modem states share `troubleshootModem`, so a step from one
 * straight to the other does not open it again.
 */
import { text } from "../../../runtime/text/translate";
import type { Views } from "../machineViewManager";
import type { InternetCheckContext } from "./context";
import type { State } from "./table";

export const views: Views<InternetCheckContext, State> = {
  getWanStatus: {
    // Evaluated once on entering the state, so a later change of `isRestartingModem` does not swap
    // the screen by itself.
    screen: ({ isRestartingModem }) => (isRestartingModem ? "checkModemConnection" : "checkConnection"),
  },
  checkCloudFail: { screen: "checkCloudFail" },
  cloudUnavailable: { screen: "cloudUnavailable" },

  unplugged: { screen: "errorNoCables" },
  extraCable: { screen: "extraCable" },
  errorNotInternetPort: { screen: "errorNotInternetPort" },
  errorSwapPorts: { screen: "errorSwapPorts" },
  wiring: { screen: "checkWiring" },

  modemRestart: { screen: "restartModem" },
  modemUnplug: { screen: "restartModemStep1" },
  modemLightsOff: { screen: "restartModemStep2" },
  modemLightsOn: { screen: "lightsStillOn" },
  modemPlugin: { screen: "restartModemStep3" },
  modemIdentify: { screen: "identifyModem" },
  modemUnableToConnect: { screen: "troubleshootModem" },
  modemCantCommunicate: { screen: "troubleshootModem" },
  callSupport: { screen: "callSupport" },

  ispSettings: { screen: "cannotConnect" },
  ispSettingsStatic: { screen: "staticIP" },
  ispSettingsWhatIsIP: { screen: "ipAddressModal" },
  ispSettingsPPPOE: { screen: "pppoeDetected" },
  waitForVLAN: {
    spinner: { title: text("Applying Changes"), message: text("This could take up to two minutes") },
  },
};
