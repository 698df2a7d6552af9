/*
 * Converts between the LAN settings that the router exchanges and a record with a subnet mask and
 * client counts. Reading goes through completeLANSettings, which derives those fields;
 * lanSettingsRequest drops them again and shifts reservations by comparing the previous network
 * with the next. The arithmetic runs on addresses as numbers, and an address that yields none
 * leads to 0, an empty text or an unchanged reservation rather than an error.
 */
import { filled } from "../../runtime/paths";
import { vrex } from "../corvex-vrex";
import type {
  DhcpReservation,
  DhcpSettings,
  LanSettings,
  LanSettingsRequest,
} from "../corvex-vrex/actions/router";
import { isHostIn, maskOfPrefix, networkOf, prefixOfMask, toAddress, toNumber } from "./addresses";

/** The router's settings with what people understand better: a mask, and a number of clients. */
export interface LanSettingsRecord extends LanSettings {
  subnetMask: string;
  dhcpSettings: DhcpSettings & { maxUsers: number; maxUsersLimit: number };
}

export function completeLANSettings(settings: LanSettings): LanSettingsRecord {
  const subnetMask = maskOfPrefix(settings.networkPrefixLength);
  const { dhcpSettings } = settings;
  const maxUsers = getMaxUsersForDHCPRange(dhcpSettings);
  const maxUsersLimit = getMaxUsersLimit(settings.ipAddress, dhcpSettings.firstClientIPAddress, subnetMask);
  return { ...settings, subnetMask, dhcpSettings: { ...dhcpSettings, maxUsers, maxUsersLimit } };
}

export async function getLANSettings(): Promise<LanSettingsRecord> {
  const answer = await vrex.send("/router/GetLANSettings");
  return completeLANSettings(answer.output);
}

interface RouterAddress {
  ipAddress?: string;
  subnetMask?: string;
}

/** What the router takes. Reserved addresses move along when the router moves to another network. */
export function lanSettingsRequest(previous: RouterAddress, next: LanSettingsRecord): LanSettingsRequest {
  // Both counts are derived and not sent, so a changed maxUsers takes effect only through a
  // matching lastClientIPAddress, which getEndDHCPRangeForMaxUsers computes.
  const { maxUsers: _users, maxUsersLimit: _limit, reservations, ...dhcpSettings } = next.dhcpSettings;
  return {
    ipAddress: next.ipAddress,
    networkPrefixLength: prefixOfMask(next.subnetMask) ?? next.networkPrefixLength,
    hostName: next.hostName,
    isDHCPEnabled: next.isDHCPEnabled,
    dhcpSettings: {
      ...filled(dhcpSettings),
      reservations: reservations.map((reservation) => moved(reservation, previous, next)),
    },
  };
}

function moved(
  reservation: DhcpReservation,
  previous: RouterAddress,
  next: LanSettingsRecord,
): DhcpReservation {
  const to = networkOf(next.ipAddress, next.subnetMask);
  const from = networkOf(previous.ipAddress ?? "", previous.subnetMask ?? "");
  const address = toNumber(reservation.ipAddress);
  const isMoving = !isHostIn(to, reservation.ipAddress) && isHostIn(from, reservation.ipAddress);
  if (!isMoving || !to || !from || address === undefined) return reservation;
  return { ...reservation, ipAddress: toAddress(to.first + address - from.first) };
}

/**
 * How many clients fit from the start address on, short of the router itself; 0 when the start address lies
 * outside the router's network.
 */
export function getMaxUsersLimit(routerAddress: string, firstClient: string, subnetMask: string): number {
  const network = networkOf(routerAddress, subnetMask);
  const first = toNumber(firstClient);
  const router = toNumber(routerAddress);
  if (!network || first === undefined || router === undefined || !isHostIn(network, firstClient)) return 0;
  // A router at or above the start is the cap: .100 with start .10 leaves 90, and a router on the
  // start itself leaves 0. Otherwise the network's last address is the cap, itself not counted.
  return router >= first ? router - first : network.last - first;
}

/**
 * Reverses getMaxUsersForDHCPRange: 245 clients from .10 end at .254, because the start is one of
 * them. A count below 1 is taken as 1, which puts the end on the start.
 */
export function getEndDHCPRangeForMaxUsers(firstClient: string, maxUsers: number): string {
  const first = toNumber(firstClient);
  return first === undefined ? "" : toAddress(first + Math.max(maxUsers, 1) - 1);
}

/**
 * Both ends count, so .10 to .254 gives 245; a reversed range gives 0.
 */
export function getMaxUsersForDHCPRange(
  range: Pick<DhcpSettings, "firstClientIPAddress" | "lastClientIPAddress">,
): number {
  const first = toNumber(range.firstClientIPAddress);
  const last = toNumber(range.lastClientIPAddress);
  return first === undefined || last === undefined ? 0 : Math.max(last - first + 1, 0);
}
