import type { ConnectionType } from "../../plugins/network-information";
import type { Application } from "../../runtime/application";
import { host } from "../../runtime/device";
import { Lazy } from "../../runtime/lazy";
import type { Sandbox } from "../../runtime/sandbox";
import { local } from "../../runtime/store";
import { clearCache } from "./cache";
import type { Search } from "./search";
import type { DiscoveredRouter, SearchOptions } from "./types";

export type * from "./types";

declare module "../../runtime/sandbox" {
  interface Sandbox {
    discoveredRouters: DiscoveredRouters;
  }
}

declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    /** A search has ended. Routers that answer late end it once more. */
    endDiscovery: [];
  }
}

/**
 * The maker's routers on the phone's network, and which of them the app talks to. This is what the last search
 * found; the search itself comes with its first use.
 */
export class DiscoveredRouters {
  readonly #sandbox: Sandbox;
  readonly #body = new Lazy(() => import("./body"));
  #search: Search | undefined;
  /** By address */
  readonly verified = new Map<string, DiscoveredRouter>();
  /** A setup runs: it talks to the router right before it. */
  isSetup = false;
  discoveryStarted = false;
  /** As the last search left them, for lists that must not change under a finger */
  adminable: readonly DiscoveredRouter[] = [];
  /** Where the router of the sign-in answers, where the chosen one does, and the phone's gateway */
  loggedInIpAddress = "";
  localIpAddress = "";
  connectedIpAddress = "";
  /** What the user has picked. A router that answers late must not take its place. */
  #picked = "";
  /** The known router that a search found unchanged */
  activeRouter: DiscoveredRouter | undefined;

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox;
  }

  /** Resolves when the search has ended, whatever it found. A call during a search shares its result. */
  readonly search = async (options: SearchOptions = {}): Promise<void> => {
    this.discoveryStarted = true;
    await this.#body.use(({ createSearch }) => {
      this.#search ??= createSearch(this.#sandbox);
      return this.#search.run(options);
    });
  };

  /** For when the phone or its router may have moved: what was found before counts no more. */
  readonly clearAndSearch = (options: SearchOptions = {}): Promise<void> => {
    // The iPhone's host brings a whole new list.
    if (!host()) this.clear();
    return this.search({ ...options, useCache: false });
  };

  clear(): void {
    this.#picked = "";
    this.verified.clear();
    this.activeRouter = undefined;
    clearCache();
  }

  readonly clearCache = clearCache;

  /** Asks the router on the phone's network whether it belongs to an account. Fails without one. */
  readonly checkIfOwned = (): Promise<DiscoveredRouter> =>
    this.#body.use(({ checkIfOwned }) => checkIfOwned(this));

  /** Brings what is kept of the known router up to date, once in a run. */
  readonly updateCachedDevice = async (router = this.activeRouter): Promise<void> => {
    if (router) await this.#body.use(({ updateCachedDevice }) => updateCachedDevice(this, router));
  };

  /** Routers that can be managed. Any device can answer first, so the phone's gateway goes before it. */
  getAdminable(): DiscoveredRouter[] {
    const isGateway = ({ service }: DiscoveredRouter) => service.ip === this.connectedIpAddress;
    return [...this.verified.values()]
      .filter(({ info }) => info.isAdminable && info.isAvailable)
      .sort((one, other) => Number(isGateway(other)) - Number(isGateway(one)));
  }

  getRouterBySerialNumber(serialNumber: string): DiscoveredRouter[] {
    return this.getAdminable().filter(({ info }) => info.serialNumber === serialNumber);
  }

  getUnconfigured(): DiscoveredRouter | undefined {
    return this.getAdminable().find(({ service }) => !service.isConfigured);
  }

  /** The router that local requests go to. Before a sign-in that is the one that the user has picked. */
  getLocal(): DiscoveredRouter | undefined {
    const picked = this.#sandbox.connectivity?.loggedIn ? "" : this.#picked;
    return [picked, this.loggedInIpAddress, this.localIpAddress, this.connectedIpAddress]
      .map((address) => this.verified.get(address))
      .find((router) => router?.info.isAvailable && router.info.serialNumber);
  }

  getLocalSerialNumber(): string | undefined {
    return this.getLocal()?.info.serialNumber;
  }

  getGateway(): DiscoveredRouter | undefined {
    const gateway = this.verified.get(this.connectedIpAddress);
    return gateway?.info.isAvailable ? gateway : undefined;
  }

  /** Any router is on the phone's network, not only the signed-in one. */
  isBehindRouter(): boolean {
    return this.getLocal() !== undefined;
  }

  isBehindConfiguredDevice(): boolean {
    return this.getLocal()?.service.isConfigured === true;
  }

  /** Its address, or "remote" */
  getCommunicationType(): string {
    return this.getLocal()?.service.ip ?? "remote";
  }

  getCommunicationScheme(): "https" | "http" {
    return this.getLocal()?.service.communicationScheme ?? "https";
  }

  getVrexBaseUrl(address: string): string {
    return `${this.getCommunicationScheme()}://${address}/VREX/`;
  }

  isServiceSupported(service: string): boolean {
    return this.getLocal()?.info.services.join().includes(service) ?? false;
  }

  /** The user has picked a router. Without an address the choice follows what was found. */
  readonly setLocal = (address?: string): void => {
    this.#picked = address ?? this.#picked;
    const chosen = address ?? this.#choose()?.service.ip;
    if (chosen !== undefined) this.localIpAddress = chosen;
  };

  /** Whether that router is on the phone's network. If so, it is the one to talk to. */
  matchSerial(serialNumber: string | undefined): boolean {
    const [router] = serialNumber ? this.getRouterBySerialNumber(serialNumber) : [];
    if (router) this.loggedInIpAddress = router.service.ip;
    return router !== undefined;
  }

  /** How the phone is connected, as it last said */
  connectionType: ConnectionType = "wifi";

  getConnection(): PhoneConnection {
    const type = this.connectionType;
    const wifi = type === "wifi";
    const none = type === "none";
    const data = /^\dg$|^cellular$/.test(type);
    return { wifi, data, none, unknown: !wifi && !none && !data };
  }

  /** A router that waits to be set up comes first. A restart within the app stays with its router. */
  #choose(): DiscoveredRouter | undefined {
    const before = this.getLocalSerialNumber();
    this.adminable = this.getAdminable();
    const { connectivity } = this.#sandbox;
    const isKept = connectivity?.isInterrupted && connectivity.getCredentials().loginType === "local";
    const same = isKept && this.adminable.find(({ info }) => info.serialNumber === before);
    const picked = this.adminable.find(({ service }) => service.ip === this.#picked);
    return picked ?? this.getUnconfigured() ?? (same || this.adminable[0]);
  }
}

export interface PhoneConnection {
  wifi: boolean;
  data: boolean;
  none: boolean;
  unknown: boolean;
}

export const discoveredRouters = {
  initialize(app: Application): void {
    const { sandbox } = app;
    // With its bridge, this tells the rest of the app that the iPhone's host is there.
    if (sandbox.device.os === "ios") local.set("nativeVersion", "1", { fromBridge: true });
    sandbox.discoveredRouters = new DiscoveredRouters(sandbox);
  },
};
