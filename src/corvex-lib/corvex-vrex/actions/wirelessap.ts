export type RadioID = "RADIO_2.4GHz" | "RADIO_5GHz" | "RADIO_5GHz_1" | "RADIO_5GHz_2" | "RADIO_6GHz";
export type Band = "2.4GHz" | "5GHz" | "6GHz";
export type ChannelWidth = "Auto" | "Standard" | "Wide" | "Wide80" | "Wide160c" | "Wide160nc";
export type BandSteeringMode = "TriBand" | "Basic" | "Off";

export interface RadioSettings {
  isEnabled: boolean;
  mode: string;
  ssid: string;
  broadcastSSID: boolean;
  channelWidth: ChannelWidth;
  /** 0 is automatic */
  channel: number;
  security: string;
  /** One of the three, as the security asks */
  wpaPersonalSettings?: { passphrase: string };
  wpaEnterpriseSettings?: { radiusServer: string; radiusPort: number; sharedKey: string };
  wepSettings?: {
    encryption: "WEP-64" | "WEP-128";
    txKey: number;
    key1: string;
    key2: string;
    key3: string;
    key4: string;
  };
}

export interface Radio {
  radioID: RadioID;
  physicalRadioID: string;
  bssid: string;
  band: Band;
  supportedModes: string[];
  /** Mesh routers offer only a mixed mode. */
  defaultMixedMode?: string;
  supportedChannels: number[];
  supportedWideChannels: number[];
  supportedChannelsForChannelWidths?: { channelWidth: ChannelWidth; channels: number[] }[];
  supportedSecurityTypes: string[];
  maxRADIUSSharedKeyLength: number;
  settings: RadioSettings;
}

export interface RadioInfo {
  isBandSteeringSupported: boolean;
  isBandSteeringEnabled: boolean;
  bandSteeringMode?: BandSteeringMode;
  supportedBandSteeringModes?: BandSteeringMode[];
  radios: Radio[];
}

export interface SetRadioSettingsRequest {
  radios: { radioID: RadioID; settings: RadioSettings }[];
  isBandSteeringEnabled?: boolean;
  bandSteeringMode?: BandSteeringMode;
}

export interface WpsSessionStatus {
  isWPSSessionInProgress: boolean;
  serverPIN: string;
  /** "Succeeded", any other text when it failed, empty before the first session */
  lastResult: string;
}

declare module "../actions" {
  interface VrexActions {
    "/wirelessap/GetRadioInfo": Action<Empty, RadioInfo>;
    "/wirelessap/SetRadioSettings": Action<SetRadioSettingsRequest, Empty>;
    "/wirelessap/GetWPSServerSettings": Action<Empty, { enabled: boolean }>;
    "/wirelessap/SetWPSServerSettings": Action<{ enabled: boolean }, Empty>;
    "/wirelessap/GetWPSServerSessionStatus": Action<Empty, WpsSessionStatus>;
    "/wirelessap/GetDFSSettings": Action<Empty, { isDFSSupported: boolean; isDFSEnabled: boolean }>;
    "/wirelessap/SetDFSSettings": Action<{ isDFSEnabled: boolean }, Empty>;
    "/wirelessap/GetMLOSettings": Action<Empty, { isMLOSupported: boolean; isMLOEnabled: boolean }>;
    "/wirelessap/SetMLOSettings": Action<{ isMLOEnabled: boolean }, Empty>;
  }
}
