/** The phone's own place in its networks. */
export interface NetworkInterfacePlugin {
  /** Empty while the phone is not on Wi-Fi, or does not say. */
  getWiFiIPAddress(): Promise<{ ip: string }>;
}
