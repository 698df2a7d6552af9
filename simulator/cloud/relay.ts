import { baseUrl, type VrexAnswer } from "../../src/corvex-lib/corvex-vrex/actions";
import type { CloudCall, CloudService } from "./service";

/** Requests of the router protocol that come in from afar, for a network of the account that asks. */
async function relay({ cloud, headers, account, body }: CloudCall): Promise<VrexAnswer> {
  if (!account) return { result: "_ErrorUnknownSession", error: "Unknown session token" };
  const networkId = headers.get("X-Vantrel-Network-Id");
  const network = cloud.networks.find((candidate) => candidate.networkId === networkId);
  if (network?.owner !== account) return { result: "_ErrorUnauthorized" };
  const router = cloud.routerOf(network.networkId);
  if (!router?.isOnline || network.isOutOfReach) return { result: cloud.lostHome };
  return router.answer(headers.get("X-VREX-Action")?.replace(baseUrl, "") ?? "", body, true);
}

export const relayService: CloudService = { "POST /VREX/": relay };
