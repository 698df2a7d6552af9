/*
 * Checks the address, mask, client count and lease fields of a local network. Rules of type
 * Rule<true> judge the value alone; those of type Rule<LocalNetwork> also read the other
 * attributes being edited, so a new mask can make an unchanged address fail. An empty field passes
 * and is left to `required`. Test and message take their limits from the same helper, so the range
 * told is the range checked.
 */
import { t, text } from "../../runtime/text/translate";
import { isHostIn, networkOf, prefixOfMask, toNumber } from "../corvex-util/addresses";
import { messageOf, type Rule, unlessEmpty } from "./rule";
import { textRules } from "./texts";

/** What the rules need to know of the local network that is being edited. */
export interface LocalNetwork {
  ipAddress?: string;
  subnetMask?: string;
  minAllowedDHCPLeaseMinutes?: number;
  maxAllowedDHCPLeaseMinutes?: number;
  dhcpSettings?: { firstClientIPAddress?: string; maxUsersLimit?: number };
}

const privateNetworks = [
  networkOf("10.0.0.0", "255.0.0.0"),
  networkOf("172.16.0.0", "255.240.0.0"),
  networkOf("192.168.0.0", "255.255.0.0"),
];

/** Addresses that one device can have: not "any", not the device itself, not a group of devices. */
function isDeviceAddress(address: string): boolean {
  const number = toNumber(address);
  if (number === undefined) return false;
  const firstPart = Math.floor(number / 2 ** 24);
  return firstPart > 0 && firstPart !== 127 && firstPart < 224;
}

const localNetwork = ({ ipAddress = "", subnetMask = "" }: LocalNetwork) => networkOf(ipAddress, subnetMask);

/**
 * With `||` a limit of 0 counts as not told too, and gives 253.
 */
const clientLimit = ({ dhcpSettings }: LocalNetwork): number => dhcpSettings?.maxUsersLimit || 253;

const leaseLimits = (network: LocalNetwork) =>
  [network.minAllowedDHCPLeaseMinutes || 1, network.maxAllowedDHCPLeaseMinutes || 9999] as const;

export const addressRules = {
  ipAddress: {
    fn: unlessEmpty(isDeviceAddress),
    message: text("Enter a valid IP address."),
  } as Rule<true>,
  subnetMask: {
    fn: unlessEmpty((value) => prefixOfMask(value) !== undefined),
    message: text("Enter a valid subnet mask."),
  } as Rule<true>,
  macAddress: {
    fn: unlessEmpty((value) => {
      const digits = value.replace(/[:-]/g, "");
      // The lowest bit of the first byte marks a group address: 01 is refused, 02 is not. Text
      // that is not hexadecimal parses to NaN, and NaN & 1 is 0, so it is left to the pattern
      // below.
      const isGroupAddress = (Number.parseInt(digits.slice(0, 2), 16) & 1) === 1;
      // Separators are optional, so twelve bare digits pass as well.
      return /^([\da-f]{2}[:-]?){5}[\da-f]{2}$/i.test(value) && !isGroupAddress && !/^0+$/.test(digits);
    }),
    message: text("Enter a valid MAC address."),
  } as Rule<true>,
  /** The router's own address at home. */
  privateAddress: {
    fn: unlessEmpty(
      (value, { subnetMask = "" }) =>
        privateNetworks.some((network) => isHostIn(network, value)) &&
        (prefixOfMask(subnetMask) === undefined || isHostIn(networkOf(value, subnetMask), value)),
    ),
    message: text("Enter a local IP address, such as 192.168.1.1."),
  } as Rule<LocalNetwork>,
  /** An address that the router can give to a client. */
  localClientAddress: {
    fn: unlessEmpty(
      (value, network) => value !== network.ipAddress && isHostIn(localNetwork(network), value),
    ),
    message: text("This IP address is not in valid subnet."),
  } as Rule<LocalNetwork>,
  clientCount: {
    fn: unlessEmpty((value, network) => Number(value) >= 1 && Number(value) <= clientLimit(network)),
    message: (network) => t("Enter a number between 1 and {maxUsers}", { maxUsers: clientLimit(network) }),
  } as Rule<LocalNetwork>,
  leaseMinutes: {
    fn: unlessEmpty((value, network) => {
      const [shortest, longest] = leaseLimits(network);
      return Number(value) >= shortest && Number(value) <= longest;
    }),
    message: (network) => messageOf(textRules.dynamicRange, leaseLimits(network)),
  } as Rule<LocalNetwork>,
};
