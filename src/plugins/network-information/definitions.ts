/** How the phone is connected. Some phones name no generation for mobile data. */
export type ConnectionType =
  "wifi" | "2g" | "3g" | "4g" | "5g" | "cellular" | "ethernet" | "none" | "unknown";

export interface NetworkInformationPlugin {
  getInfo(): Promise<ConnectionType>;
}
