import { vrex } from "../../corvex-lib/corvex-vrex";
import type { DeviceInfo } from "../../corvex-lib/corvex-vrex/actions/core";
import type { GetDevicesOutput } from "../../corvex-lib/corvex-vrex/actions/devicelist";
import { hasLine } from "../../corvex-lib/corvex-vrex/line";
import { t } from "../../runtime/text/translate";
import { cloud } from "../../vrex-js/cloud-rest";
import { isCloudDown } from "../../vrex-js/exchange";
import { Failure, failureOf, malformedAnswer } from "../../vrex-js/failure";
import { isReplaced } from "../authentication/freshToken";
import type { DiscoveredRouter, RouterInfo } from "../discoveredRouters/discoveredRouters";
import type { Routing } from "./routing";
import type { ConnectivityState } from "./state";

const notFound = () => new Failure("lost", { error: "there is no router on the phone's network" });

/** A network of the cloud account, as the list of networks holds it */
export interface NetworkModel {
  getAt(path: string): unknown;
  set(path: "status", status: "online" | "offline"): unknown;
}

/** Identifies the local router and its owner, and checks whether a router is online. */
export class HomeRouter {
  readonly #state: ConnectivityState;
  readonly #routing: Routing;

  constructor(state: ConnectivityState, routing: Routing) {
    this.#state = state;
    this.#routing = routing;
  }

  /** Adopts the router that the last search found, and decides the route to it. Rejects if there is none. */
  async check({ addToVrexCache = false } = {}): Promise<string> {
    const { connectivity, discoveredRouters } = this.#state.sandbox;
    const router = (await connectivity.isLocalCallOnlyAvailable()) && discoveredRouters.getLocal();
    if (!router) {
      this.#state.serialNumber = undefined;
      this.#state.ownedNetworkId = undefined;
      this.#routing.decide();
      throw notFound();
    }
    const { serialNumber } = router.info;
    this.#state.serialNumber = serialNumber;
    if (addToVrexCache) connectivity.setVrexCache({ output: router.info });
    await this.checkIfOwned().catch(() => {});
    return serialNumber;
  }

  /** Asks the router to which network of the cloud it belongs. */
  async checkIfOwned(): Promise<{ output: RouterInfo }> {
    this.#state.ownedNetworkId = undefined;
    try {
      const { info } = await this.#state.sandbox.discoveredRouters.checkIfOwned();
      this.#state.ownedNetworkId = info.ownedNetworkID;
      return { output: info };
    } finally {
      this.#routing.decide();
    }
  }

  /** Fails when the router is set up already, or when there is none. */
  async checkIfConfigured(): Promise<{ router: DiscoveredRouter; output: DeviceInfo; isUnconfigured: true }> {
    const { discoveredRouters } = this.#state.sandbox;
    if (!discoveredRouters.getLocal() && discoveredRouters.discoveryStarted) await discoveredRouters.search();
    const router = discoveredRouters.getLocal();
    if (!router) throw new Failure("lost", { error: "router not found" });
    if (router.service.isConfigured) throw new Failure("refused", { error: "already configured" });
    return { router, output: router.info, isUnconfigured: true };
  }

  getDeviceInfo(): { output: DeviceInfo } {
    const { connectivity, discoveredRouters } = this.#state.sandbox;
    const router = discoveredRouters.getLocal();
    if (!router) throw notFound();
    connectivity.setVrexCache({ output: router.info });
    return { output: router.info };
  }

  /** Takes the router's name from the cached device list. */
  takeName(): void {
    const { lastGood, credentials } = this.#state;
    const list = vrex.cache.data["/devicelist/GetDevices"]?.output as GetDevicesOutput | undefined;
    if (!list) {
      lastGood.authorityName = t("Your Router");
      return;
    }
    const authority = list.devices.find(({ isAuthority }) => isAuthority);
    if (authority) lastGood.authorityDevice = authority;
    const routerFriendlyName = authority?.friendlyName ?? "";
    lastGood.authorityName = routerFriendlyName;
    if (credentials.record.routerFriendlyName !== routerFriendlyName) {
      void credentials.merge({ routerFriendlyName });
    }
  }

  /** Whether the router of one of the account's networks is online. Fails while the cloud cannot tell. */
  async getRouterStatus(model: NetworkModel, force = false) {
    const networkId = model.getAt("networkAccountAssociation.network.networkId") as string;
    const known = model.getAt("status");
    const isHere = networkId === this.#state.ownedNetworkId;
    const status = isHere
      ? "online"
      : !force && (known === "online" || known === "offline")
        ? known
        : await this.#askNetwork(networkId);
    model.set("status", status);
    return { status, model } as const;
  }

  /** Asks one of the account's networks through the cloud, whichever the user is signed in to. */
  async isNetworkOnline(networkId: string): Promise<boolean> {
    return (await this.#askNetwork(networkId).catch(() => "offline")) === "online";
  }

  /** Fails, with the router's `output`, when it is not connected to the internet. */
  async getWanStatus() {
    const answer = await vrex.send("/router/GetWANStatus");
    if (hasLine(answer.output)) return answer;
    throw new Failure("refused", { output: answer.output });
  }

  /** Probes the router through the cloud with a cheap request: any router that is online answers it. */
  async #askNetwork(networkId: string): Promise<"online" | "offline"> {
    const { token } = this.#state.credentials.record;
    const auth = vrex.getAuth(cloud.getAuth(this.#routing.clientId, token, networkId));
    try {
      await vrex.send("/core/IsAdminPasswordDefault", {}, { auth, noCaching: true, maxRetries: 1 });
      return "online";
    } catch (error) {
      const failure = failureOf(error);
      if (isCloudDown(failure)) throw failure;
      // Not all of the cloud knows a new token at once.
      if (failure.result === "_ErrorUnknownSession" && (await isReplaced(token ?? "")))
        return this.#askNetwork(networkId);
      return failure.result === malformedAnswer ? "online" : "offline";
    }
  }
}
