/*
 * Declares the paths of the troubleshooting screens and the options that each one takes. The type
 * of that table is merged into the `Screens` interface, so the compiler knows these paths wherever
 * `Screens` is used.
 */
import { screen } from "../../runtime/screenPaths";
import type { OfflineNode } from "../../shared/troubleshooting/offlineNode";

const screens = {
  "vantrel_troubleshooting/startCheckYourSetup": screen(),
  /** `twoMins`: the second try, after modem and router were restarted */
  "vantrel_troubleshooting/tryToReconnect": screen<{ twoMins?: boolean }>(),
  /** `isPluginRouter`: the modem is back, and the router follows. */
  "vantrel_troubleshooting/unplugYourModem": screen<{ isPluginRouter?: boolean }>(),
  "vantrel_troubleshooting/restartModem": screen(),
  "vantrel_troubleshooting/connected": screen(),
  "vantrel_troubleshooting/contactISP": screen(),
  "vantrel_troubleshooting/offlineTips": screen<{
    deviceName: string;
    additionalData: { networkDevice: OfflineNode };
  }>(),
  "vantrel_troubleshooting/troubleshooter": screen(),
  "vantrel_troubleshooting/confirmNotNetwork": screen(),
  "vantrel_troubleshooting/checkDevice": screen(),
  "vantrel_troubleshooting/stillHaveIssues": screen(),
  "vantrel_troubleshooting/externalSpeedTest": screen(),
};

/**
 * An interface can extend a named type but not a `typeof` expression, hence the alias.
 */
type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  // The body stays empty because the members come from `Declared`; a new path is added to
  // `screens` alone.
  interface Screens extends Declared {}
}

export default screens;
