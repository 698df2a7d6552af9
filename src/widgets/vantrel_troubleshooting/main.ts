/*
 * Registers the troubleshooting screens, tying each view name to its class and display options.
 * Two small factories supply the options, so that the screens of one wizard stay alike. The view
 * names have to match the second half of the paths by which the steps navigate, such as
 * `checkDevice` in `vantrel_troubleshooting/checkDevice`.
 */
import "./css/troubleshooting.css";
import type { ViewListEntry } from "../../runtime/screens";
import type { WidgetDefinition } from "../../runtime/widgets";
import { RestartModem } from "./js/noInternet/restartModem";
import { Connected, ContactISP, StartCheckYourSetup, UnplugYourModem } from "./js/noInternet/steps";
import { TryToReconnect } from "./js/noInternet/tryToReconnect";
import { OfflineTips } from "./js/offlineTips";
import { ConfirmNotNetwork } from "./js/slowInternet/confirmNotNetwork";
import { CheckDevice, ExternalSpeedTest, StillHaveIssues, Troubleshooter } from "./js/slowInternet/steps";

/**
 * The common base of the entries; slow-internet steps and offline tips use it as it is.
 */
const step = (View: ViewListEntry["View"]): ViewListEntry => ({
  View,
  viewType: "internalPage",
  colorStyle: "dark",
});
/**
 * Builds on `step` and adds the hold on alerts, which the other screens here go without.
 */
const noInternet = (View: ViewListEntry["View"]): ViewListEntry => ({ ...step(View), holds: "alerts" });

/** The wizards for no internet and for slow internet, and the tips for an offline child node. */
const widget: WidgetDefinition = {
  viewList: {
    defaultView: "",
    views: {
      startCheckYourSetup: { ...noInternet(StartCheckYourSetup), screenId: "TBS_001" },
      tryToReconnect: { ...noInternet(TryToReconnect), screenId: "SET_131" },
      unplugYourModem: noInternet(UnplugYourModem),
      restartModem: noInternet(RestartModem),
      connected: noInternet(Connected),
      contactISP: noInternet(ContactISP),
      offlineTips: step(OfflineTips),
      troubleshooter: step(Troubleshooter),
      confirmNotNetwork: step(ConfirmNotNetwork),
      checkDevice: step(CheckDevice),
      stillHaveIssues: step(StillHaveIssues),
      externalSpeedTest: step(ExternalSpeedTest),
    },
  },
};

export default widget;
