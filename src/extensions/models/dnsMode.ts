/** Whose DNS servers the router hands to its clients: its own, the user's, or a content filter's */
export const dnsModes = { auto: 0, manual: 1, safeBrowsing: 2 } as const;
export type DnsMode = (typeof dnsModes)[keyof typeof dnsModes];

export const dnsServers = ["dnsServer1", "dnsServer2", "dnsServer3"] as const;
export type DnsServers = { [Server in (typeof dnsServers)[number]]?: string | undefined };

export const dnsFilters = {
  fortinet: { dnsServer1: "208.91.114.155" },
  openDNS: { dnsServer1: "208.67.222.123", dnsServer2: "208.67.220.123" },
  openDNSHome: { dnsServer1: "208.67.222.222", dnsServer2: "208.67.222.220" },
} satisfies Record<string, DnsServers>;
export type DnsFilter = keyof typeof dnsFilters;

/** A filter is known by its first server. */
export const filterOf = ({ dnsServer1 }: DnsServers): DnsFilter | undefined =>
  (Object.keys(dnsFilters) as DnsFilter[]).find((filter) => dnsFilters[filter].dnsServer1 === dnsServer1);

export function dnsModeOf(servers: DnsServers): DnsMode {
  if (filterOf(servers)) return dnsModes.safeBrowsing;
  return dnsServers.some((server) => servers[server]) ? dnsModes.manual : dnsModes.auto;
}
