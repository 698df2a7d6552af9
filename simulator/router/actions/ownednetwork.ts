/*
 * Answers with the router's network id and lets an owner claim the router. The id is left out of
 * an answer while there is none. A claim goes through the cloud, so it needs the router online.
 */
import { type Family, Refusal } from "../call";

export const ownednetwork: Family = {
  "/ownednetwork/IsOwnedNetwork": ({ networkId }) => ({
    isOwnedNetwork: networkId !== undefined,
    ...(networkId !== undefined && { ownedNetworkID: networkId }),
  }),
  "/ownednetwork/GetOwnedNetworkID": ({ networkId }) =>
    networkId === undefined ? {} : { ownedNetworkID: networkId },
  "/ownednetwork/SetNetworkOwner": (router, { ownerSessionToken, friendlyName }) => {
    if (!router.isOnline) throw new Refusal("ErrorCloudUnavailable");
    const { cloud } = router.world;
    const networkId = cloud.claim(router, ownerSessionToken, friendlyName ?? router.networkName);
    // The id is stored after this check, so a failed claim leaves the former one.
    if (!networkId) throw new Refusal("ErrorInvalidSessionToken");
    router.networkId = networkId;
    return { ownedNetworkID: networkId };
  },
};
