import { vrex } from "../../corvex-lib/corvex-vrex";
import { isRefusedPassword } from "../../corvex-lib/corvex-vrex/answer";
import { failureOf } from "../../vrex-js/failure";
import { requestTo } from "./requestTo";
import type { DiscoveredRouter } from "./types";

/**
 * Whether the router has this admin password, after a change whose answer was lost. Rejects if it does not answer.
 * Any protected read will do; the router's own password check would count a miss towards the lock-out.
 */
export async function opensRouter(router: DiscoveredRouter | undefined, password: string): Promise<boolean> {
  try {
    await vrex.send("/router/GetLANSettings", {}, { ...requestTo(router, password), noRetries: true });
    return true;
  } catch (error) {
    if (isRefusedPassword(failureOf(error))) return false;
    throw error;
  }
}
