import type { NetworkInformationPlugin } from "./definitions";

/** A desktop browser is taken to be on the home's own network. */
export const webNetworkInformation: NetworkInformationPlugin = { getInfo: async () => "wifi" };
