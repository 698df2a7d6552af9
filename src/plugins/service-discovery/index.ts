import { followPlugin, hasPlugin, pluginOr } from "../shell";
import type { ServiceEvent } from "./definitions";
import { webServiceDiscovery } from "./web";

export type * from "./definitions";

const service = "ServiceDiscoveryPlugin";

export const hasServiceDiscovery = (): boolean => hasPlugin(service);

export const serviceDiscovery = pluginOr(service, webServiceDiscovery);

/** Everything announced of one type, such as "_http._tcp." in "local.", until `unwatch`. */
export function watchServices(type: string, domain: string, onEvent: (event: ServiceEvent) => void): void {
  if (hasServiceDiscovery()) followPlugin(service, "watch", onEvent, type, domain);
}
