import * as v from "valibot";
import { type Infer, oneOf } from "../../../../runtime/schema";
import { type ActionsOf, read, write } from "../../family";
import type { WanStatusName, WanType } from "../router";
import type { Band } from "../wirelessap";

export const SimpleWiFiSettings = v.object({
  simpleWiFiSettings: v.array(
    v.object({ band: oneOf<Band>(), ssid: v.string(), security: v.string(), passphrase: v.string() }),
  ),
});
export type SimpleWiFiSettings = Infer<typeof SimpleWiFiSettings>;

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

export const Port = v.object({ portId: v.number(), connectionState: oneOf<"Connected" | "Disconnected">() });
export type Port = Infer<typeof Port>;

export const actions = {
  "/nodes/setup/IsAdminPasswordSetByUser": read({ isAdminPasswordSetByUser: v.boolean() }),
  /** Five digits, printed on the bottom of the router */
  "/nodes/setup/VerifyRouterResetCode": write<{ resetCode: string }>(),
  "/nodes/setup/SetAdminPassword": write<{
    adminPassword: string;
    passwordHint: string;
    resetCode: string;
  }>(),
  "/nodes/setup/GetInternetConnectionStatus": read({
    connectionStatus: oneOf<
      "InternetConnected" | "NoInternetConnection" | "NoWANConnection" | "NoPortConnected"
    >(),
  }),
  "/nodes/setup/GetWANDetectionStatus": read({
    wanStatus: oneOf<WanStatusName>(),
    detectedWANType: oneOf<WanType>(),
  }),
  "/nodes/setup/GetPortConnectionStatus": read({ portConnectionStatus: v.array(Port) }),
  /** The port that leads to the internet */
  "/nodes/setup/GetWANPort": read({ portId: v.number() }),
  "/nodes/setup/SetWANPort": write<{ portId: number }>(),
  "/nodes/setup/GetSimpleWiFiSettings": read(SimpleWiFiSettings),
  "/nodes/setup/SetSimpleWiFiSettings": write<SimpleWiFiSettings>(),
  "/nodes/setup/SetUserAcknowledgedAutoConfiguration": write(),
};

declare module "../../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
