import * as v from "valibot";
import { local } from "../../runtime/store";
import { DiscoveredRouter } from "./types";

const key = "discoveredRoutersCache";

/** The routers that were found before, by serial number. Others read the stored value too, and remove it. */
const read = () => local.read(key, v.record(v.string(), DiscoveredRouter)) ?? {};

/** A hundred times what a router tells of itself */
const longest = 200_000;

/** Any device can answer. One that says more than a router does would fill the phone's storage, or cannot be stored. */
export function isStorable(router: DiscoveredRouter): boolean {
  try {
    return JSON.stringify(router).length < longest;
  } catch {
    return false;
  }
}

export const findCached = (serialNumber: string | undefined): DiscoveredRouter | undefined =>
  serialNumber ? read()[serialNumber] : undefined;

/** Many together could fill the storage too: then only the newest stays. */
export function cacheRouter(router: DiscoveredRouter): void {
  const newest = { [router.info.serialNumber]: router };
  const all = { ...read(), ...newest };
  local.set(key, JSON.stringify(all).length < longest ? all : newest);
}

/** Everything goes without a serial number, or when nothing is known of that router. */
export function clearCache(serialNumber?: string): void {
  const { [serialNumber ?? ""]: known, ...others } = read();
  if (known) local.set(key, others);
  else local.remove(key);
}
