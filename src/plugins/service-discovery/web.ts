import type { ServiceDiscoveryPlugin } from "./definitions";

/** A browser hears no announcements. */
export const webServiceDiscovery: ServiceDiscoveryPlugin = {
  reInit: async () => {},
  unwatch: async () => {},
};
