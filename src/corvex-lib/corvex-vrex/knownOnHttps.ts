import { local } from "../../runtime/store";

const key = "routersOnHttps";

/** A router that once answered on HTTPS is never asked over HTTP again, or anybody could talk the app down to it. */
export const isOnHttps = (serialNumber: string | undefined): boolean =>
  serialNumber !== undefined && (local.read<string[]>(key) ?? []).includes(serialNumber);

export function rememberOnHttps(serialNumber: string): void {
  if (!isOnHttps(serialNumber)) local.set(key, [...(local.read<string[]>(key) ?? []), serialNumber]);
}
