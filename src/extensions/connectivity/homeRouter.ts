import type { DeviceInfo } from "../../corvex-lib/corvex-vrex/actions/core";
import { Failure } from "../../vrex-js/failure";
import type { DiscoveredRouter, RouterInfo as FoundInfo } from "../discoveredRouters/discoveredRouters";
import type { Phone } from "./phone";
import type { Road } from "./road";
import type { RouterInfo } from "./routerInfo";
import type { Situation } from "./situation";

const notFound = () => new Failure("lost", { error: "there is no router on the phone's network" });

/** The router on the phone's own network: which one it is, and whose. */
export class HomeRouter {
  readonly #situation: Situation;
  readonly #phone: Phone;
  readonly #road: Road;
  readonly #info: RouterInfo;

  constructor(situation: Situation, phone: Phone, road: Road, info: RouterInfo) {
    this.#situation = situation;
    this.#phone = phone;
    this.#road = road;
    this.#info = info;
  }

  /** Takes the router that the last search found, and decides the way to it. Fails where there is none. */
  async check({ addToVrexCache = false } = {}): Promise<string> {
    const isInReach = await this.#phone.isLocalCallOnlyAvailable();
    const router = isInReach && this.#situation.sandbox.discoveredRouters.getLocal();
    if (!router) {
      this.#situation.serialNumber = undefined;
      this.#situation.ownedNetworkId = undefined;
      this.#road.decide();
      throw notFound();
    }
    const { serialNumber } = router.info;
    this.#situation.serialNumber = serialNumber;
    if (addToVrexCache) this.#info.take(router.info);
    await this.checkIfOwned().catch(() => {});
    return serialNumber;
  }

  /** Asks the router to which network of the cloud it belongs. */
  async checkIfOwned(): Promise<{ output: FoundInfo }> {
    this.#situation.ownedNetworkId = undefined;
    try {
      const { info } = await this.#situation.sandbox.discoveredRouters.checkIfOwned();
      this.#situation.ownedNetworkId = info.ownedNetworkID;
      return { output: info };
    } finally {
      this.#road.decide();
    }
  }

  /** Fails when the router is set up already, or when there is none. */
  async checkIfConfigured(): Promise<{ router: DiscoveredRouter; output: DeviceInfo; isUnconfigured: true }> {
    const { discoveredRouters } = this.#situation.sandbox;
    if (!discoveredRouters.getLocal() && discoveredRouters.discoveryStarted) await discoveredRouters.search();
    const router = discoveredRouters.getLocal();
    if (!router) throw { kind: "lost", state: "router not found" };
    if (router.service.isConfigured) throw { kind: "refused", router, state: "already configured" };
    return { router, output: router.info, isUnconfigured: true };
  }

  getDeviceInfo(): { output: DeviceInfo } {
    const router = this.#situation.sandbox.discoveredRouters.getLocal();
    if (!router) throw notFound();
    this.#info.take(router.info);
    return { output: router.info };
  }

  /** Of the router in use */
  getSerialNumber(): string | undefined {
    const { sandbox, credentials, serialNumber, nodesSetupSerialNumber } = this.#situation;
    sandbox.discoveredRouters.matchSerial(credentials.record.serialNumber);
    return sandbox.discoveredRouters.getLocalSerialNumber() ?? serialNumber ?? nodesSetupSerialNumber;
  }
}
