/*
 * Simulates how an account claims a new node. The POST handler stores a pending provision for the
 * signed-in account and a serial number, and the GET handler lets that same account ask for its
 * status. In between, `complete` settles the provision for a router and, on success, replaces the
 * router's network by a new one that belongs to the provision's owner. Whatever is set in `mishap`
 * beforehand changes the outcome of the next completion.
 */
import type { Router } from "../router/router";
import type { Account } from "./accounts";
import { newNetwork } from "./networks";
import { type CloudService, refuse } from "./service";

const statuses = { pending: 0, expired: 1, invalid: 2, complete: 3 };

type ProvisionStatus = keyof typeof statuses;

interface Provision {
  owner: Account;
  serialNumber: string;
  status: ProvisionStatus;
}

/** How the next node's report to the cloud differs from the usual one. */
export interface ProvisionMishap {
  status?: ProvisionStatus;
  /** Seconds until the relay reaches the node */
  reachedAfter?: number;
  /** Seconds until the account lists its network */
  listedAfter?: number;
}

/** An account's announcements of a new node. The node completes one by showing its id. */
export class Provisions extends Map<string, Provision> {
  mishap: ProvisionMishap = {};
  /** Some servers answer the status as a number, others as a text. */
  answersText = true;

  complete(provisionId: string, router: Router): void {
    const provision = this.get(provisionId);
    // An unknown or already complete provision changes nothing and leaves `mishap` for a later
    // call. An expired or invalid one can be completed again.
    if (!provision || provision.status === "complete") return;
    const { status = "complete", reachedAfter = 0, listedAfter = 0 } = this.mishap;
    this.mishap = {};
    // A serial number that doesn't match beats the status of the mishap, which is used up all the
    // same.
    provision.status = provision.serialNumber === router.node.serialNumber ? status : "invalid";
    if (provision.status !== "complete") return;

    const { cloud, clock } = router.world;
    // The old entry has to go before the router's `networkId` is overwritten, because it is found
    // by that id.
    const earlier = cloud.networks.findIndex(({ networkId }) => networkId === router.networkId);
    if (earlier >= 0) cloud.networks.splice(earlier, 1);
    router.networkId = `network-of-${provisionId}`;
    const network = newNetwork(router.networkId, router.networkName, provision.owner, router.node);
    // Seconds become milliseconds: `listedAfter` 5 sets `listedAt` to 5000 after now.
    network.listedAt = clock.now() + listedAfter * 1000;
    cloud.networks.push(network);
    if (reachedAfter === 0) return;
    network.isOutOfReach = true;
    clock.after(reachedAfter * 1000, () => delete network.isOutOfReach);
  }
}

export const provisionService: CloudService = {
  "POST /device-service/rest/deviceprovisions": ({ cloud: { provisions }, account, body }) => {
    const { network } = (body.provision ?? {}) as { network?: { routerSerialNumber?: string } };
    // A refused request stores nothing, so its number is used again by the next one.
    const provisionId = `provision-${provisions.size + 1}`;
    provisions.set(provisionId, {
      owner: account ?? refuse("INVALID_SESSION_TOKEN", 401),
      serialNumber: network?.routerSerialNumber || refuse("MISSING_PARAMETER"),
      status: "pending",
    });
    return { provision: { provisionId } };
  },
  "GET /device-service/rest/deviceprovisions/*": ({ cloud: { provisions }, account, params }) => {
    const [provisionId = ""] = params;
    const provision = provisions.get(provisionId);
    if (!account) refuse("INVALID_SESSION_TOKEN", 401);
    // A provision of another account gets the same answer as one that doesn't exist.
    if (!provision || provision.owner !== account) return refuse("PROVISION_NOT_FOUND", 404);
    const status = statuses[provision.status];
    return { provision: { provisionId, status: provisions.answersText ? String(status) : status } };
  },
};
