import type { Router } from "../router/router";
import type { Account } from "./accounts";
import type { Blocked } from "./security";
import { type CloudCall, type CloudService, refuse } from "./service";

/** A home as the cloud knows it. */
export interface CloudNetwork {
  networkId: string;
  friendlyName: string;
  owner: Account;
  serialNumber: string;
  modelNumber: string;
  /** A new network takes a few seconds to show up in the account's list. */
  listedAt: number;
  /** Its router has not opened its connection to the relay yet. */
  isOutOfReach?: boolean;
  preferences: Record<string, unknown>;
  /** What the content filter has kept from it, newest first */
  blocked: Blocked[];
}

export const ofAccount = ({ cloud, account, params: [networkId] }: CloudCall): CloudNetwork => {
  if (!account) refuse("INVALID_SESSION_TOKEN", 401);
  const network = cloud.networks.find((candidate) => candidate.networkId === networkId);
  return network && network.owner === account ? network : refuse("NETWORK_NOT_FOUND", 404);
};

export const networkService: CloudService = {
  "GET /device-service/rest/accounts/self/networks": ({ cloud, account }) => ({
    networkAccountAssociations: cloud.networks
      .filter(({ owner, listedAt }) => owner === account && cloud.world.clock.now() >= listedAt)
      .map(({ networkId, friendlyName, serialNumber, modelNumber }) => ({
        networkAccountAssociation: {
          network: {
            networkId,
            friendlyName,
            routerSerialNumber: serialNumber,
            routerModelNumber: modelNumber,
            routerHardwareVersion: "1",
          },
        },
      })),
  }),
  "PUT /device-service/rest/networks/*": (call) => {
    const { friendlyName } = (call.body.network ?? {}) as { friendlyName?: string };
    ofAccount(call).friendlyName = friendlyName || refuse("MISSING_PARAMETER");
    return {};
  },
  "DELETE /device-service/rest/networks/*": (call) => {
    const network = ofAccount(call);
    call.cloud.networks.splice(call.cloud.networks.indexOf(network), 1);
    const router = call.cloud.routerOf(network.networkId);
    if (router) router.networkId = undefined;
    return {};
  },
  "GET /device-service/rest/networks/*/preferences": (call) => ofAccount(call).preferences,
  "PUT /device-service/rest/networks/*/preferences": (call) => {
    ofAccount(call).preferences = call.body;
    return {};
  },
};

/** What the cloud notes when a router joins an account. */
export const newNetwork = (
  networkId: string,
  friendlyName: string,
  owner: Account,
  { modelNumber, serialNumber }: Router["node"],
  listedAt = 0,
): CloudNetwork => ({
  networkId,
  friendlyName,
  owner,
  serialNumber,
  modelNumber,
  listedAt,
  preferences: { networkPreference: { channelFinderOptIn: false } },
  blocked: [],
});
