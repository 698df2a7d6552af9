import type { NetworkInterfacePlugin } from "./definitions";

/** A browser keeps its address to itself. */
export const webNetworkInterface: NetworkInterfacePlugin = { getWiFiIPAddress: async () => ({ ip: "" }) };
