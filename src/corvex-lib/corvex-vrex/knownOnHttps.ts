import * as v from "valibot";
import { local } from "../../runtime/store";

const key = "routersOnHttps";
const known = () => local.read(key, v.array(v.string())) ?? [];

/** A router that once answered on HTTPS is never asked over HTTP again: that prevents a downgrade attack. */
export const isOnHttps = (serialNumber: string | undefined): boolean =>
  serialNumber !== undefined && known().includes(serialNumber);

export function rememberOnHttps(serialNumber: string): void {
  if (!isOnHttps(serialNumber)) local.set(key, [...known(), serialNumber]);
}
