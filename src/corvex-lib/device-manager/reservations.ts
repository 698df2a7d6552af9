import { failureOf } from "../../vrex-js/failure";
import { completeLANSettings, lanSettingsRequest } from "../corvex-util/lan";
import { vrex } from "../corvex-vrex";
import type { DhcpReservation, LanSettings } from "../corvex-vrex/actions/router";

const read = "/router/GetLANSettings";

let known: readonly DhcpReservation[] = [];

/** The addresses that the router keeps for devices, as it told them last, also where the cache has lost its answer */
export function knownReservations(): readonly DhcpReservation[] {
  const settings = vrex.cache.data[read]?.output as LanSettings | undefined;
  known = settings?.dhcpSettings.reservations ?? known;
  return known;
}

/** Reads them where the cache has lost them, as after a restart or a lost write. `isFresh`: in any case. */
export async function readReservations({ isFresh = false } = {}): Promise<readonly DhcpReservation[]> {
  if (isFresh) vrex.cache.clear(read);
  if (vrex.cache.data[read]) return knownReservations();
  return (await vrex.send(read)).output.dhcpSettings.reservations;
}

/** Keeps an address for a device. Its earlier one goes, as does the claim of a device that the router has forgotten. */
export async function reserve(reservation: Required<DhcpReservation>): Promise<DhcpReservation> {
  const settings = await presentSettings();
  // Some routers do not tell their limit.
  const { maxDHCPReservationDescriptionLength: limit = 32 } = settings;
  const description = shortened(reservation.description, limit);
  const added = { ...reservation, description };
  const others = withoutDevice(settings.dhcpSettings.reservations, reservation.macAddress);
  const holder = others.find(({ ipAddress }) => ipAddress === added.ipAddress);
  const isFree = holder && !(await isListed(holder.macAddress));
  await write(settings, [...(isFree ? withoutDevice(others, holder.macAddress) : others), added]);
  return added;
}

export async function release(macAddress: string): Promise<void> {
  const settings = await presentSettings();
  await write(settings, withoutDevice(settings.dhcpSettings.reservations, macAddress));
}

/** Whether the router still knows the device, online or not */
async function isListed(macAddress: string): Promise<boolean> {
  const { devices } = (await vrex.send("/devicelist/GetDevices", {}, { noCaching: true })).output;
  return devices
    .flatMap(({ knownInterfaces }) => knownInterfaces)
    .some((known) => known.macAddress.toUpperCase() === macAddress.toUpperCase());
}

/** The router takes its local network as a whole, so what others have changed meanwhile must not be lost. */
async function presentSettings() {
  const answer = await vrex.send(read, {}, { noCaching: true });
  return completeLANSettings(answer.output);
}

type Settings = Awaited<ReturnType<typeof presentSettings>>;

async function write(settings: Settings, reservations: DhcpReservation[]): Promise<void> {
  const next = { ...settings, dhcpSettings: { ...settings.dhcpSettings, reservations } };
  try {
    await vrex.send("/router/SetLANSettings", lanSettingsRequest(settings, next));
  } catch (failure) {
    // The router has accepted it, and has not been found since.
    if (failureOf(failure).result === "failed_to_reconnect_to_router") known = reservations;
    throw failure;
  }
  known = reservations;
}

const withoutDevice = (reservations: readonly DhcpReservation[], macAddress: string): DhcpReservation[] =>
  reservations.filter((reservation) => reservation.macAddress !== macAddress);

/** The beginning that fits into so many bytes, in whole characters */
const shortened = (text: string, bytes: number): string =>
  text.slice(0, new TextEncoder().encodeInto(text, new Uint8Array(bytes)).read);
