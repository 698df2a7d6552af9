import type { PluginError } from "../shell";

/** The phone's network, as it is told at each change. */
export interface NetworkRecord {
  ssid: string;
  ipAddress: string;
  networkType: string;
  connected: boolean;
  /** With `connected`: the Wi-Fi connection that Android holds on to during a setup. */
  forced?: boolean;
}

export interface DnsSettings {
  dns: string[];
  gateway: string;
}

/**
 * Android's own Wi-Fi control. Nothing here ever rejects: a failure is a value, so an address can also be the
 * `PluginError` that came in its place. Ask `hasNetworkManager` first: an iPhone only tells its network's name,
 * gateway and DNS servers.
 */
export interface NetworkManagerPlugin {
  /** Calls back for each change of the phone's network until it is stopped. */
  listenToWiFiChanges(onChange: (record: NetworkRecord) => void): void;
  stopListenToWiFiChanges(): Promise<unknown>;
  /** True also when the phone does not say. */
  isWiFiRadioOn(): Promise<boolean>;
  /** True also when the phone does not say. */
  isWiFiOnAndConnected(): Promise<boolean>;
  /** `security`: "OPEN", "WEP" or "WPA". True when the phone has joined. */
  connectToWiFi(ssid: string, password: string, security: string): Promise<boolean>;
  /** The network of a router, with a WPA passphrase. */
  connectToSVAP(ssid: string, password: string): Promise<boolean>;
  forgetNetwork(ssid: string): Promise<void>;
  /** Empty without a name, null when the phone does not say. */
  getSSID(): Promise<string | null>;
  refreshGatewayIPAddress(): Promise<string | PluginError>;
  getDeviceIPAddress(): Promise<string | PluginError>;
  getDNSSettings(): Promise<DnsSettings | PluginError>;
  getNetworkSettings(): Promise<unknown>;
  registerNetworkCallback(): void;
  unregisterNetworkCallback(): void;
  /** A setup begins or ends. */
  toggleSetup(inSetup: boolean): void;
}
