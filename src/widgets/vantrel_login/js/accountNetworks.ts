import * as v from "valibot";
import { associatedNetworks } from "../../../extensions/models/account";
import { checkedDeletion } from "../../../extensions/models/account/checkedDeletion";
import { deleteNetworkModel } from "../../../extensions/models/account/management";
import { globalEvent } from "../../../runtime/globalEvent";
import type { Sandbox } from "../../../runtime/sandbox";
import { type Infer, lenientArray } from "../../../runtime/schema";
import { detailsOf, type Network } from "./networkList";

/** What a message from the cloud told about a node that went offline */
const NodePayload = v.looseObject({
  networkDevice: v.object({
    networkId: v.string(),
    friendlyName: v.optional(v.string()),
    model: v.optional(v.string()),
  }),
});
export type NodePayload = Infer<typeof NodePayload>;

/** The networks of the account, by whether their routers are online */
export class AccountNetworks {
  readonly #sandbox: Sandbox;
  online: readonly Network[] = [];
  offline: readonly Network[] = [];
  /** The messages that are still to be dealt with */
  #payloads: readonly NodePayload[] = [];

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox;
  }

  find(networkId: string): Network | undefined {
    return [...this.online, ...this.offline].find(({ id }) => id === networkId);
  }

  payloadOf(networkId: string | undefined): NodePayload | undefined {
    return this.#payloads.find(({ networkDevice }) => networkDevice.networkId === networkId);
  }

  async readPayloads(): Promise<void> {
    this.#payloads = await this.#sandbox.storage
      .get("notifications.notificationsPayload", lenientArray(NodePayload))
      .catch(() => []);
  }

  /** Asks each router, through the cloud, whether it is there. */
  async checkStatus(): Promise<void> {
    const networks = [...associatedNetworks.models];
    const { connectivity } = this.#sandbox;
    const asked = networks.map((network) => connectivity.getRouterStatus(network));
    const answers = await Promise.allSettled(asked);
    // A cloud that can tell of one home is well: a home of which it cannot is offline.
    if (answers.every(({ status }) => status === "rejected")) await asked[0];
    const isOnline = (answer?: (typeof answers)[number]) =>
      answer?.status === "fulfilled" && answer.value.status === "online";
    this.online = networks.filter((_, index) => isOnline(answers[index]));
    this.offline = networks.filter((network) => !this.online.includes(network));
    for (const { id, isMesh } of this.online.map(detailsOf)) {
      if (isMesh && this.payloadOf(id)) globalEvent.emit("notifications.removePayloadFromStack", id);
    }
  }

  /** The one network of the account, if it is a mesh that is offline: there is nothing to choose, but much to mend. */
  get lostMesh(): Network | undefined {
    const [only, ...others] = this.offline;
    const isAlone = only && others.length === 0 && this.online.length === 0;
    return isAlone && detailsOf(only).isNode ? only : undefined;
  }

  async delete(networkId: string): Promise<void> {
    await checkedDeletion(networkId, deleteNetworkModel({ networkId }).save(null, { isQuiet: true }));
    this.offline = this.offline.filter(({ id }) => id !== networkId);
    globalEvent.emit("notifications.removePayloadFromStack", networkId);
  }

  /** Hands a mesh that is offline over to the machine that finds out why. */
  troubleshoot(network: Network): void {
    const { id, name, modelNumber } = detailsOf(network);
    const known = this.payloadOf(id)?.networkDevice;
    const device = { routerName: known?.friendlyName ?? name, modelNumber: known?.model ?? modelNumber };
    this.#sandbox.connectivity.iceMachine?.troubleshoot(id, device);
  }
}
