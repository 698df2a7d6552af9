import {
  type AnnouncedService,
  hasServiceDiscovery,
  type ServiceEvent,
  serviceDiscovery,
  watchServices,
} from "../../plugins/service-discovery";
import { inTime } from "../../runtime/inTime";
import { cacheRouter, findCached, isStorable } from "./cache";
import { inspect, setAdminable } from "./inspect";
import { isStillThere } from "./questions";
import { gatewayAddress, Search } from "./search";
import type { DiscoveredRouter, SearchOptions } from "./types";

/** Routers announce themselves under both. */
const serviceTypes = ["_omsg._tcp.", "_http._tcp."];
const domain = "local.";

/** How long the network may take to say who is there, and how soon the next answer follows the one before. */
const firstAnswer = 2000;
const nextAnswer = 500;
/** A known router that takes longer still ends the search, which goes on meanwhile. */
const knownAnswer = 4000;
/** Latecomers are still taken up after the end. */
const listenOn = 3000;

/** Listens who announces itself, and asks each address what it is, the gateway first. */
export class NetworkSearch extends Search {
  /** The latest start. An older one that still waits for something gives up. */
  #start = {};
  /** Addresses that need not be asked any more */
  #known = new Set<string>();
  #children = new Set<string>();
  /** The gateway, and who knows itself to be a parent: nobody else can make a child of these. */
  readonly #certain = new Set<string>();
  /** Addresses that were announced as the parent of a mesh */
  readonly #parents = new Set<string>();
  /** What is being asked where. The answer to a question that is no longer here counts for nothing. */
  readonly #asked = new Map<string, object>();
  #quietAt = 0;
  #rest: ReturnType<typeof setTimeout> | undefined;
  #deafness: ReturnType<typeof setTimeout> | undefined;

  protected async start(options: SearchOptions): Promise<void> {
    const { discoveredRouters, connectivity } = this.sandbox;
    const isFresh = options.useCache === false || options.gatewayOnly === true || discoveredRouters.isSetup;
    if (this.isRunning && !isFresh) return this.spin(options);

    const start = {};
    this.#start = start;
    const isOutdated = () => this.#start !== start;
    clearTimeout(this.#rest);
    // A late answer to the search before must not end this one.
    if (isFresh) this.#asked.clear();
    this.begin();

    const credentials = connectivity?.getCredentials() ?? {};
    const isSignedIn = Object.keys(credentials).length > 0;
    const [isReachable, gateway] = await Promise.all([!isSignedIn || this.#isOnWifi(), gatewayAddress()]);
    if (isOutdated()) return;
    if (!isReachable) return this.end();

    discoveredRouters.connectedIpAddress = gateway;
    if (isFresh) {
      discoveredRouters.clear();
      this.#children.clear();
      this.#certain.clear();
      this.#parents.clear();
    } else {
      const router = gateway ? findCached(credentials.serialNumber) : undefined;
      if (router) {
        const answer = isStillThere(router).then((isSame) => {
          if (isSame && !isOutdated()) this.#settleFor(router);
        });
        await inTime(answer, knownAnswer).catch(() => {});
        if (isOutdated()) return;
        discoveredRouters.verified.delete(router.service.ip);
      }
    }

    this.spin(options);
    // An address that did not answer last time may do so now.
    this.#known = new Set(discoveredRouters.verified.keys());
    this.#certain.add(gateway);
    this.#quietAt = 0;
    const listening = this.#listen(options);
    if (gateway) this.#hear({ ipv4Addresses: [gateway], name: "gateway", type: "" });
    this.#restSoon();
    await listening;
  }

  protected override end(): void {
    this.#start = {};
    clearTimeout(this.#rest);
    clearTimeout(this.#deafness);
    this.#deafness = setTimeout(() => {
      for (const type of serviceTypes) void serviceDiscovery.unwatch(type, domain);
    }, listenOn);
    super.end();
  }

  /** The signed-in router still has its address: no search for others is needed. */
  #settleFor(router: DiscoveredRouter): void {
    const { discoveredRouters } = this.sandbox;
    discoveredRouters.verified.set(router.service.ip, router);
    discoveredRouters.activeRouter = router;
    this.end();
  }

  async #isOnWifi(): Promise<boolean> {
    const { connectivity, discoveredRouters } = this.sandbox;
    return (await connectivity?.isWifiOnAndConnected()) === true || discoveredRouters.getConnection().wifi;
  }

  /** A setup knows its router: it is the gateway, but in bridge mode. */
  async #listen({ gatewayOnly }: SearchOptions): Promise<void> {
    const { discoveredRouters, connectivity } = this.sandbox;
    const isWanted = !gatewayOnly && (!discoveredRouters.isSetup || connectivity?.isInBridgeMode());
    if (!isWanted || !hasServiceDiscovery()) return;
    clearTimeout(this.#deafness);
    this.#quietAt = Date.now() + firstAnswer;
    await serviceDiscovery.reInit();
    for (const type of serviceTypes) watchServices(type, domain, this.#respond);
  }

  readonly #respond = ({ action, service }: ServiceEvent): void => {
    if (action === "removed" || !service.ipv4Addresses[0]) return;
    this.#quietAt = Date.now() + nextAnswer;
    this.#hear(service);
    if (this.isRunning) this.#restSoon();
  };

  /** The first announcement of an address has it inspected. A later one can still mark it as a mesh's parent. */
  #hear(announced: AnnouncedService): void {
    const [ip] = announced.ipv4Addresses;
    if (!ip) return;
    const isParent = announced.name.includes("master");
    if (isParent) this.#parents.add(ip);
    const router = this.sandbox.discoveredRouters.verified.get(ip);
    if (!this.#known.has(ip)) void this.#ask({ ...announced, ip });
    else if (isParent && router && !router.info.isAdminable) {
      setAdminable(router, true);
      this.#keep(router);
      this.#restSoon();
    }
  }

  async #ask(announced: AnnouncedService & { ip: string }): Promise<void> {
    const { verified } = this.sandbox.discoveredRouters;
    const { ip } = announced;
    const question = {};
    this.#known.add(ip);
    this.#asked.set(ip, question);
    const finding = await inspect(announced).catch(() => undefined);
    if (this.#asked.get(ip) !== question) return;
    this.#asked.delete(ip);
    if (finding?.isParent) this.#certain.add(ip);
    for (const address of finding?.children ?? []) {
      this.#children.add(address);
      if (this.#isChild(address)) verified.delete(address);
    }
    if (finding?.router && isStorable(finding.router) && !this.#isChild(ip)) {
      if (this.#parents.has(ip)) setAdminable(finding.router, true);
      verified.set(ip, finding.router);
      this.#keep(finding.router);
    }
    this.#restSoon();
  }

  /** Any device can repeat a serial number. The phone's gateway keeps its place, whoever answers after it. */
  #keep(found: DiscoveredRouter): void {
    const [router = found] = this.sandbox.discoveredRouters.getRouterBySerialNumber(found.info.serialNumber);
    cacheRouter(router);
  }

  #isChild(address: string): boolean {
    return this.#children.has(address) && !this.#certain.has(address);
  }

  /** The search ends once every address has answered and the network has fallen quiet. */
  #restSoon(): void {
    clearTimeout(this.#rest);
    if (this.#asked.size > 0) return;
    this.#rest = setTimeout(() => this.end(), Math.max(0, this.#quietAt - Date.now()));
  }
}
