/** A Wi-Fi network that can be received where the phone stands. */
export interface WifiNetwork {
  ssid: string;
  /** Missing on an open network. */
  passphrase?: string | undefined;
  /** The address of the router behind it. */
  gateway: string;
  /** The address that the phone gets there. */
  phoneAddress: string;
}

/** What the app is told whenever the phone joins or leaves a network. */
export interface NetworkRecord {
  ssid: string;
  ipAddress: string;
  networkType: "WIFI" | "MOBILE" | "NONE";
  connected: boolean;
}

/** Android answers names of networks in double quotes. */
export const quoted = (ssid: string): string => `"${ssid}"`;
