import * as v from "valibot";
import { local } from "../../runtime/store";
import { DiscoveredRouter } from "./types";

const key = "discoveredRoutersCache";

/** The routers that were found before, by serial number. Others read the stored value too, and remove it. */
const read = () => local.read(key, v.record(v.string(), DiscoveredRouter)) ?? {};

export const findCached = (serialNumber: string | undefined): DiscoveredRouter | undefined =>
  serialNumber ? read()[serialNumber] : undefined;

export const cacheRouter = (router: DiscoveredRouter): void =>
  local.set(key, { ...read(), [router.info.serialNumber]: router });

/** Everything goes without a serial number, or when nothing is known of that router. */
export function clearCache(serialNumber?: string): void {
  const { [serialNumber ?? ""]: known, ...others } = read();
  if (known) local.set(key, others);
  else local.remove(key);
}
