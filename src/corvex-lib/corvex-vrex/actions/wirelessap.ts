/*
 * Describes how a router's radios are read and changed, along with WPS sessions and the DFS and
 * MLO switches. `RadioInfo` nests `Radio`, which nests `RadioSettings`, and the same settings type
 * goes back to the router in `SetRadioSettingsRequest`, so making a field optional in that schema
 * also changes what a write may omit. The `actions` map ties each path to the schema of its output
 * or to the type of its request.
 */
import * as v from "valibot";
import { type Infer, lenientArray, oneOf } from "../../../runtime/schema";
import { type ActionsOf, read, write } from "../family";

/**
 * Five ids share three bands, so a `Band` does not identify a radio; writes address it by id.
 */
export type RadioID = "RADIO_2.4GHz" | "RADIO_5GHz" | "RADIO_5GHz_1" | "RADIO_5GHz_2" | "RADIO_6GHz";
export type Band = "2.4GHz" | "5GHz" | "6GHz";
export type ChannelWidth = "Auto" | "Standard" | "Wide" | "Wide80" | "Wide160c" | "Wide160nc";
export type BandSteeringMode = "TriBand" | "Basic" | "Off";

export const RadioSettings = v.object({
  isEnabled: v.boolean(),
  mode: v.string(),
  ssid: v.string(),
  broadcastSSID: v.boolean(),
  /** A radio that is off may have none. */
  channelWidth: v.optional(oneOf<ChannelWidth>()),
  /** 0 is automatic */
  channel: v.number(),
  security: v.string(),
  /** One of the three, as the security asks */
  wpaPersonalSettings: v.optional(v.object({ passphrase: v.optional(v.string()) })),
  wpaEnterpriseSettings: v.optional(
    v.partial(v.object({ radiusServer: v.string(), radiusPort: v.number(), sharedKey: v.string() })),
  ),
  wepSettings: v.optional(
    v.partial(
      v.object({
        encryption: oneOf<"WEP-64" | "WEP-128">(),
        txKey: v.number(),
        key1: v.string(),
        key2: v.string(),
        key3: v.string(),
        key4: v.string(),
      }),
    ),
  ),
});
export type RadioSettings = Infer<typeof RadioSettings>;

export const Radio = v.object({
  radioID: oneOf<RadioID>(),
  physicalRadioID: v.optional(v.string()),
  bssid: v.optional(v.string()),
  band: oneOf<Band>(),
  supportedModes: lenientArray(v.string()),
  /** Mesh routers offer only a mixed mode. */
  defaultMixedMode: v.optional(v.string()),
  supportedChannels: v.optional(v.array(v.number())),
  supportedWideChannels: v.optional(v.array(v.number())),
  supportedChannelsForChannelWidths: v.optional(
    lenientArray(v.object({ channelWidth: oneOf<ChannelWidth>(), channels: v.array(v.number()) })),
  ),
  supportedSecurityTypes: lenientArray(v.string()),
  maxRADIUSSharedKeyLength: v.optional(v.number()),
  settings: RadioSettings,
});
export type Radio = Infer<typeof Radio>;

/**
 * `radios` is a plain array, so one radio that does not fit fails the whole answer: a radio whose
 * `settings` is null rejects the read instead of leaving a shorter list.
 */
export const RadioInfo = v.object({
  isBandSteeringSupported: v.optional(v.boolean()),
  isBandSteeringEnabled: v.optional(v.boolean()),
  bandSteeringMode: v.optional(oneOf<BandSteeringMode>()),
  supportedBandSteeringModes: v.optional(v.array(oneOf<BandSteeringMode>())),
  radios: v.array(Radio),
});
export type RadioInfo = Infer<typeof RadioInfo>;

/**
 * Each entry carries a radio's settings whole, not a patch. Changing `channel` from 0 to 6 still
 * requires `isEnabled`, `mode`, `ssid`, `broadcastSSID` and `security`, so start from the settings
 * that were read.
 */
export interface SetRadioSettingsRequest {
  radios: { radioID: RadioID; settings: RadioSettings }[];
  isBandSteeringEnabled?: boolean;
  bandSteeringMode?: BandSteeringMode;
}

/**
 * Only the progress flag is required. `lastResult` can be undefined as well as empty, so tell both
 * apart from the text of a failure.
 */
export const WpsSessionStatus = v.object({
  isWPSSessionInProgress: v.boolean(),
  serverPIN: v.optional(v.string()),
  /** "Succeeded", any other text when it failed, empty before the first session */
  lastResult: v.optional(v.string()),
});
export type WpsSessionStatus = Infer<typeof WpsSessionStatus>;

/**
 * In the DFS and MLO answers the support flag is required but the enabled flag is not, so callers
 * must handle undefined there and not only false.
 */
export const actions = {
  "/wirelessap/GetRadioInfo": read(RadioInfo),
  "/wirelessap/SetRadioSettings": write<SetRadioSettingsRequest>(),
  "/wirelessap/GetWPSServerSettings": read({ enabled: v.boolean() }),
  "/wirelessap/SetWPSServerSettings": write<{ enabled: boolean }>(),
  "/wirelessap/GetWPSServerSessionStatus": read(WpsSessionStatus),
  /** Without a PIN the device joins by its push button. */
  "/wirelessap/StartWPSServerSession": write<{ clientPIN?: string }>(),
  "/wirelessap/StopWPSServerSession": write(),
  "/wirelessap/GetDFSSettings": read({ isDFSSupported: v.boolean(), isDFSEnabled: v.optional(v.boolean()) }),
  "/wirelessap/SetDFSSettings": write<{ isDFSEnabled: boolean }>(),
  "/wirelessap/GetMLOSettings": read({ isMLOSupported: v.boolean(), isMLOEnabled: v.optional(v.boolean()) }),
  "/wirelessap/SetMLOSettings": write<{ isMLOEnabled: boolean }>(),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
