import { authorizeAs, routerUrl } from "../../corvex-lib/corvex-vrex/authorize";
import type { RequestOptions } from "../../corvex-lib/corvex-vrex/contract";
import type { DiscoveredRouter } from "./types";

/**
 * The options of a request to one router on the phone's network, whichever the app is signed in to. It carries the
 * given password or no credentials, bypasses the cache, and is lost when that router does not answer at its address.
 */
export function requestTo(router: DiscoveredRouter | undefined, password?: string): RequestOptions {
  const url = router
    ? routerUrl({ address: router.service.ip, scheme: router.service.communicationScheme })
    : "";
  return {
    auth: (settings) => ({ ...authorizeAs(password)(settings), url }),
    serialNumber: router?.info.serialNumber ?? "",
    noCaching: true,
  };
}
