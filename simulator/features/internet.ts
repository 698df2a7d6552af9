/*
 * Each scene changes one aspect of the router's state: a service, the cabling, the model number or
 * the pair of DNS servers.
 */
import { type Scene, services } from "../scene";

export const internetScenes = {
  withoutBridgeMode: services({ "/router/Router9": false }),
  cablesInBothPorts: ({ router }) => {
    router.hasExtraCable = true;
  },
  /** A model whose connection type the provider has locked */
  providersRouter: ({ router }) => {
    router.node.modelNumber = "QX300-ISP";
  },
  ownDnsServers: ({ router: { settings } }) => {
    // Only the two servers are replaced; the other DHCP settings stay as they are.
    Object.assign(settings.lan.dhcpSettings, { dnsServer1: "192.0.2.53", dnsServer2: "192.0.2.54" });
  },
  safeBrowsingOn: ({ router: { settings } }) => {
    Object.assign(settings.lan.dhcpSettings, { dnsServer1: "208.67.222.123", dnsServer2: "208.67.220.123" });
  },
  twoDnsFilters: ({ router }) => {
    router.node.modelNumber = "TR410";
  },
} satisfies Record<string, Scene>;
