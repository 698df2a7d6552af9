import type { GoBack } from "../iceMachine/modemSteps";
import type { Optional, SetupContext } from "../setup/context";

interface LineFields {
  /** How often the internet status is asked again */
  internetConnectionRetries: number;
  /** How often the modem's restart was suggested in this run */
  restartModemRetries: number;
  /** The modem has just been plugged in again. */
  isRestartingModem: boolean;
  isSetup5Supported: boolean;
  isSelectableWANSupported: boolean;
  hasSeenUnplugged: boolean;
  hasSeenNotInternetPortError: boolean;
  /** The PPPoE form has its VLAN field open. */
  pppoeHasVLAN: boolean;
  /** The settings of a form have been checked. If the form opens again, they brought no internet. */
  hasTriedSettings: boolean;
  isCloudAvailable: boolean;
  isCloudAPIAvailable: boolean;
  goBack: GoBack;
}

export interface InternetCheckContext extends SetupContext, Optional<LineFields> {}

export type InternetCheckEvent =
  | "BACK"
  | "EXTRACABLE"
  | "FINISHED"
  | "HELP"
  | "IDENTIFYMODEM"
  | "ISPSETTINGS"
  | "LIGHTSON"
  | "NEXT"
  | "NOTLABELED"
  | "NOVLAN"
  | "PPPOE"
  | "RESTART"
  | "START"
  | "STATIC"
  | "TRYAGAIN"
  | "UNPLUGGED"
  | "VLAN"
  | "WHATISIPADDRESS"
  | "WIRING"
  | "WITHOUTINTERNET";
