import type { Sandbox } from "../../runtime/sandbox";
import { cacheRouter, isStorable } from "./cache";
import { gatewayAddress, Search } from "./search";
import type { DiscoveredRouter, SearchOptions } from "./types";

/** The host's answer: fields of the document event itself */
interface Results extends Event {
  id: number;
  /** By address */
  results: Record<string, DiscoveredRouter | null>;
}

/** Milliseconds without a search after which the host counts anew */
const countLife = 120_000;

/** On an iPhone the native host looks for routers, and finds out what they are. */
export class HostSearch extends Search {
  #nextId = 0;
  #lastAsked = 0;
  /** The request under way */
  #id: number | undefined;

  constructor(sandbox: Sandbox) {
    super(sandbox);
    document.addEventListener("discoveryResults", (event) => {
      const { id, results } = event as Results;
      if (id === this.#id) this.#show(results);
    });
  }

  protected async start(options: SearchOptions): Promise<void> {
    const { connectivity, discoveredRouters, setupConnectivity, nativeCommunicationsManager } = this.sandbox;
    if (Date.now() - this.#lastAsked > countLife) this.#nextId = 0;
    this.#lastAsked = Date.now();
    const id = this.#nextId++;
    this.spin(options);
    if (this.#id !== undefined) return;

    this.#id = id;
    this.begin();
    discoveredRouters.connectedIpAddress = await gatewayAddress();
    // The phone may have joined the Wi-Fi while the app was starting.
    await connectivity.setNavigatorConnectionType().catch(() => {});
    const isGatewayEnough = discoveredRouters.isSetup || options.gatewayOnly;
    if (!isGatewayEnough && discoveredRouters.getConnection().data && !setupConnectivity.forcedTempWifi) {
      this.#show({});
    } else {
      const command = isGatewayEnough ? "gateway" : "search";
      nativeCommunicationsManager.sendInfoToNative({ type: "discovery", command, id });
    }
  }

  protected override end(): void {
    this.#id = undefined;
    super.end();
  }

  #show(results: Results["results"]): void {
    const { discoveredRouters } = this.sandbox;
    discoveredRouters.clear();
    for (const [address, found] of Object.entries(results ?? {})) {
      if (typeof found !== "object" || found === null || !isStorable(found)) continue;
      const { service, info } = found;
      // The host says it in either place.
      const isAdminable = service.isAdminable || info.isAdminable;
      const router = { service, info: { ...info, isAvailable: true, isAdminable } };
      discoveredRouters.verified.set(address, router);
      cacheRouter(router);
    }
    this.end();
  }
}
