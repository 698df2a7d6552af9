import * as v from "valibot";
import { type Infer, lenientArray, oneOf } from "../../../../runtime/schema";
import { type ActionsOf, read, takes, write } from "../../family";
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

/** Handed back as it came */
const PortId = v.union([v.number(), v.string()]);
export type PortId = Infer<typeof PortId>;

export const Port = v.object({ portId: PortId, connectionState: oneOf<"Connected" | "Disconnected">() });
export type Port = Infer<typeof Port>;

export const NodeChannels = v.object({
  deviceID: v.string(),
  /** Without those of radios that are off */
  channels: lenientArray(
    v.object({ radioID: v.optional(v.string()), band: oneOf<Band>(), channel: v.number() }),
  ),
});
export type NodeChannels = Infer<typeof NodeChannels>;

export const SelectedChannels = v.object({
  isRunning: v.optional(v.boolean()),
  selectedChannels: v.optional(v.array(NodeChannels)),
});
export type SelectedChannels = Infer<typeof SelectedChannels>;

export const actions = {
  "/nodes/setup/StartAutoChannelSelection": write(),
  "/nodes/setup/GetSelectedChannels": read(SelectedChannels),
  "/nodes/setup/StartBlinkingNodeLed": write<{ deviceID: string }>(),
  "/nodes/setup/StopBlinkingNodeLed": write(),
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
    detectedWANType: v.optional(oneOf<WanType>()),
  }),
  /** Every port with the service `Setup5`; without it, the one that has a cable. */
  "/nodes/setup/GetPortConnectionStatus": read({
    portConnectionStatus: v.optional(v.array(Port)),
    portId: v.optional(PortId),
  }),
  /** The port that leads to the internet */
  "/nodes/setup/GetWANPort": read({ portId: PortId }),
  "/nodes/setup/SetWANPort": write<{ portId: PortId }>(),
  "/nodes/setup/GetSimpleWiFiSettings": read(SimpleWiFiSettings),
  "/nodes/setup/SetSimpleWiFiSettings": write<SimpleWiFiSettings>(),
  "/nodes/setup/SetUserAcknowledgedAutoConfiguration": write(),

  "/nodes/setup/GetMACAddress": read({ macAddress: v.string() }),
  "/nodes/setup/GetSerialNumber": read({ serialNumber: v.string() }),
  "/nodes/setup/GetVersionInfo": read({ modelNumber: v.string(), hardwareVersion: v.optional(v.string()) }),
  /** The node itself is asked without `macAddress`; a parent about the node that its radio is connected to. */
  "/nodes/setup/GetDeviceID": takes<{ macAddress?: string }>().gives({ deviceID: v.string() }),
  "/nodes/setup/StartCloudProvisioning": write<{ provisionId: string }>(),
};

declare module "../../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
