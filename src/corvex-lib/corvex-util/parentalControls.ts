import type { ParentalControlRule } from "../corvex-vrex/actions/parentalcontrol";

interface KnownDevice {
  knownMACAddresses: readonly string[];
}

/**
 * The rules as they fit the devices. A rule belongs to a device by its first addresses in their order, so it follows
 * when the router lists them anew. Every rule stays: a device that is not listed today may come back tomorrow, and
 * what is missing here the next save deletes on the router.
 */
export function getUpdatedRules<Rule extends ParentalControlRule>(
  { rules, maxRuleMACAddresses }: { rules: readonly Rule[]; maxRuleMACAddresses: number },
  devices: readonly KnownDevice[],
): Rule[] {
  if (rules.length === 0) return [];
  const owned = new Set(rules.map(({ macAddresses }) => keyOf(macAddresses)));
  const owners = new Map(devices.flatMap((device) => device.knownMACAddresses.map((mac) => [mac, device])));
  return rules.map((rule) => {
    const known = rule.macAddresses.find((mac) => owners.has(mac)) ?? "";
    const macAddresses = owners.get(known)?.knownMACAddresses.slice(0, maxRuleMACAddresses) ?? [];
    const key = keyOf(macAddresses);
    // Two rules never fall into one.
    if (macAddresses.length === 0 || owned.has(key)) return rule;
    owned.add(key);
    return { ...rule, macAddresses };
  });
}

const keyOf = (macAddresses: readonly string[]): string => macAddresses.join();

/** The host of an address, without a leading "www": the router blocks by host. What names no single host stays. */
export function trimBlockedDomain(address: string): string {
  const typed = address.trim().toLowerCase();
  const host = typed.replace(/^([a-z][a-z\d+.-]*:)?\/\//, "").replace(/[:/?#].*$/, "");
  return host.includes(".") && !/\s/.test(typed) ? asciiOf(host.replace(/^www\.(?=.+\.)/, "")) : typed;
}

/** Devices look up a name with other letters, such as "bücher.example", in its ASCII form. */
function asciiOf(host: string): string {
  if (/^\p{ASCII}*$/u.test(host)) return host;
  try {
    return new URL(`http://${host}`).hostname;
  } catch {
    return host;
  }
}
