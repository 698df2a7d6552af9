import * as v from "valibot";
import { cloud } from "../../../vrex-js/cloud-rest";

export const provisionStatus = { pending: 0, expired: 1, invalid: 2, complete: 3 } as const;

const path = "/device-service/rest/deviceprovisions";

const Created = v.object({ provision: v.object({ provisionId: v.pipe(v.string(), v.nonEmpty()) }) });
const Status = v.object({ provision: v.optional(v.object({ status: v.union([v.number(), v.string()]) })) });

/** The network in the credentials may still be the one that is being replaced. */
const omitNetworkId = true;

/** Resolves with the id with which the node claims its place in the account. */
export async function createProvision(
  routerSerialNumber = "",
  options: { retry?: number } = {},
): Promise<string> {
  const request = { provision: { network: { routerSerialNumber } } };
  const { provision } = await cloud.send(path, "POST", request, {
    ...options,
    omitNetworkId,
    schema: Created,
  });
  return provision.provisionId;
}

export async function readProvision(provisionId = ""): Promise<{ status: number } | undefined> {
  const address = `${path}/${encodeURIComponent(provisionId)}`;
  const { provision } = await cloud.send(address, "GET", undefined, { omitNetworkId, schema: Status });
  return provision && { status: Number.parseInt(String(provision.status), 10) };
}
