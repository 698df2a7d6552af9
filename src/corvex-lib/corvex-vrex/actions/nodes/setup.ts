import type { WanStatusName, WanType } from "../router";
import type { Band } from "../wirelessap";

export interface SimpleWiFiSettings {
  simpleWiFiSettings: { band: Band; ssid: string; security: string; passphrase: string }[];
}

/** `output` of "ErrorInvalidResetCode" */
export interface ResetCodeRefusal {
  attemptsRemaining: number;
}

/** `output` of "ErrorConsecutiveInvalidResetCodeEntered" */
export interface ResetCodeLockout {
  isLockoutIndefinite: boolean;
  /** Router time text; absent when the lock-out never ends */
  lockoutExpirationTime?: string;
}

export interface Port {
  portId: number;
  connectionState: "Connected" | "Disconnected";
}

declare module "../../actions" {
  interface VrexActions {
    "/nodes/setup/IsAdminPasswordSetByUser": Action<Empty, { isAdminPasswordSetByUser: boolean }>;
    /** Five digits, printed on the bottom of the router */
    "/nodes/setup/VerifyRouterResetCode": Action<{ resetCode: string }, Empty>;
    "/nodes/setup/SetAdminPassword": Action<
      { adminPassword: string; passwordHint: string; resetCode: string },
      Empty
    >;
    "/nodes/setup/GetInternetConnectionStatus": Action<
      Empty,
      {
        connectionStatus:
          | "InternetConnected"
          | "NoInternetConnection"
          | "NoWANConnection"
          | "NoPortConnected";
      }
    >;
    "/nodes/setup/GetWANDetectionStatus": Action<
      Empty,
      { wanStatus: WanStatusName; detectedWANType: WanType }
    >;
    "/nodes/setup/GetPortConnectionStatus": Action<Empty, { portConnectionStatus: Port[] }>;
    /** The port that leads to the internet */
    "/nodes/setup/GetWANPort": Action<Empty, { portId: number }>;
    "/nodes/setup/SetWANPort": Action<{ portId: number }, Empty>;
    "/nodes/setup/GetSimpleWiFiSettings": Action<Empty, SimpleWiFiSettings>;
    "/nodes/setup/SetSimpleWiFiSettings": Action<SimpleWiFiSettings, Empty>;
    "/nodes/setup/SetUserAcknowledgedAutoConfiguration": Action<Empty, Empty>;
  }
}
