import { Failure } from "../../vrex-js/failure";
import { type Layer, through } from "../../vrex-js/layers";
import type { ActionPath, OutputOf, RequestOf } from "./actions";
import { baseUrl } from "./actions";
import type { DeviceInfo } from "./actions/core";
import { accepted } from "./answer";
import { authorizeAs, destination, keepOnHttps, routerUrl } from "./authorize";
import { AnswerCache } from "./cache";
import { cacheTable } from "./cacheTable";
import type {
  Answer,
  Authorize,
  AuthValue,
  ClientOptions,
  RequestOptions,
  RequestSettings,
  SendSettings,
} from "./contract";
import { Courier } from "./courier";
import { RouterIdentities } from "./identities";
import { keptAnswer } from "./kept";
import { isRead } from "./reads";
import { Transaction } from "./transaction";
import { repeat, triesFor, wayOfTry, whenStarted } from "./tries";

const defaults: ClientOptions = {
  baseUrl,
  appCaching: false,
  ...cacheTable,
  retry: 0,
  retryDelay: 0,
  timeoutDelayWirelessCheck: 10_000,
  timeoutDelayWANCheck: 5000,
};

/** Features of a router, each by the prefix of its services. */
const features = {
  Node: "/nodes/",
  NodesExternalStorage: "/nodes/storage/",
  ExternalStorage: "/storage/",
};

const networkOf = (auth: AuthValue) => (typeof auth === "object" ? auth.networkId : undefined);

/** Sends requests to the router, locally or through the cloud. */
export class VrexClient {
  readonly layers: Layer<[ActionPath, unknown, RequestOptions, SendSettings]>[] = [];
  readonly cache: AnswerCache;
  readonly identities: RouterIdentities;
  readonly #courier = new Courier(this);
  #services: { list?: readonly string[] | undefined; text: string } = { text: "" };
  #options: ClientOptions;
  #auth: AuthValue;
  /** Serial number of the router that `#auth` belongs to */
  #owner = "";

  constructor(options = defaults, cache = new AnswerCache(), identities = new RouterIdentities()) {
    this.#options = options;
    this.cache = cache;
    this.identities = identities;
  }

  async send<Path extends ActionPath>(
    action: Path,
    request?: RequestOf<Path>,
    options: RequestOptions = {},
    settings: SendSettings = {},
  ): Promise<Answer<OutputOf<Path>>> {
    const way = { ...options, ...settings };
    const body = request ?? {};
    const ask = async () => this.#kept(action, body, way) ?? this.#ask(action, body, way);
    const answer = await through(this.layers, [action, request, options, settings], ask);
    return answer as Answer<OutputOf<Path>>;
  }

  /** To the router on the phone's own network, without credentials unless the options bring some. */
  async sendLocal<Path extends ActionPath>(
    action: Path,
    request?: RequestOf<Path>,
    options: RequestOptions = {},
  ): Promise<Answer<OutputOf<Path>>> {
    if ((await this.#options.isOnWifi?.()) === false) {
      throw new Failure("lost", { status: 500, error: "Not connected to WiFi" });
    }
    const authorize = options.auth ? this.#authorize(options) : this.getNoAuth();
    const auth: Authorize = (settings) => ({
      ...authorize(settings),
      url: this.getLocalRequestSettings(settings).url,
    });
    return this.send(action, request, { ...options, auth, disablePause: true });
  }

  transaction(): Transaction {
    return new Transaction(this);
  }

  /** A separate client for one router, without a cache. */
  target(options: Partial<ClientOptions> = {}): VrexClient {
    return new VrexClient({ ...this.#options, ...options }, new AnswerCache(false), this.identities);
  }

  getOptions(): Readonly<ClientOptions> {
    return this.#options;
  }

  /** Merges the given options into the current ones, and their maps entry by entry. */
  setOptions(options: Partial<ClientOptions>): void {
    const { supportedForCaching, cacheSettings } = this.#options;
    this.#options = {
      ...this.#options,
      ...options,
      supportedForCaching: { ...supportedForCaching, ...options.supportedForCaching },
      cacheSettings: { ...cacheSettings, ...options.cacheSettings },
    };
    this.#matchCache();
  }

  /** How requests authenticate from now on. On the local network only the named router gets the credentials. */
  setAuth(value: AuthValue, serialNumber = ""): void {
    const before = networkOf(this.#auth);
    const now = networkOf(value);
    if (before && now && before !== now) this.cache.clear();
    this.#auth = value;
    this.#owner = serialNumber;
    this.#matchCache();
  }

  /** The authorization for one request: the given value, else the client's own at the time of sending. */
  getAuth(value?: AuthValue): Authorize {
    if (value !== undefined) return authorizeAs(value);
    return (settings) => ({
      ...authorizeAs(this.#auth)(settings),
      ...(this.#auth && { serialNumber: this.#owner }),
    });
  }

  getNoAuth(): Authorize {
    return authorizeAs(undefined);
  }

  /** Directs a request to the local router. Without one the settings stay as they are. */
  getLocalRequestSettings(settings: RequestSettings): RequestSettings {
    const { route } = this.#options;
    if (!route) return settings;
    if (!route.address) throw new Failure("lost", { error: "LocalRequestSettings: Not known IP address" });
    return { ...settings, url: routerUrl(route) };
  }

  /** Holds all requests until `resume`, except those with `disablePause`. */
  pause(): void {
    this.identities.forget();
    this.#courier.gate.close();
  }

  resume(): void {
    this.#courier.gate.open();
  }

  /** Whether the router lists a service in its cached device information. */
  isServiceSupported(service: string): boolean {
    const services = this.cache.deviceInfo?.services;
    // Lists ask this for every row, so the names are searched as one text.
    if (services !== this.#services.list)
      this.#services = { list: services, text: services?.join(" ") ?? "" };
    return this.#services.text.includes(service);
  }

  isFeatureSupported(
    feature: keyof typeof features,
    info: Partial<DeviceInfo> | undefined = this.cache.deviceInfo,
  ): boolean {
    return (info?.services ?? []).some((listed) =>
      listed.replace(this.#options.baseUrl, "").startsWith(features[feature]),
    );
  }

  /** A request's current URL and credentials. The URL is empty when there is no router to send it to. */
  settingsOf(way: Pick<RequestOptions, "auth" | "serialNumber">): RequestSettings {
    const { route } = this.#options;
    const base = {
      url: route?.address ? routerUrl(route) : "",
      headers: {},
      serialNumber: way.serialNumber ?? this.#owner,
    };
    const settings = { ...base, ...this.#authorize(way)(base) };
    return keepOnHttps(settings, settings.serialNumber || route?.serialNumber);
  }

  /** Changes the route after a write that gave the router a new address. */
  followRouter(address: string): void {
    const { route } = this.#options;
    if (route) this.setOptions({ route: { ...route, address } });
  }

  /** Whether a request goes to the router whose answers are cached. */
  isHome(settings: RequestSettings): boolean {
    return destination(settings) === destination(this.settingsOf({}));
  }

  #authorize({ auth }: Pick<RequestOptions, "auth">): Authorize {
    return typeof auth === "function" ? auth : this.getAuth();
  }

  /** Keeps the cache assigned to the router that the client talks to. */
  #matchCache(): void {
    const serialNumber = this.#options.route?.serialNumber;
    if (serialNumber && !networkOf(this.#auth)) this.cache.belongTo(serialNumber);
  }

  #ask(action: string, request: unknown, way: RequestOptions) {
    const tries = triesFor(action, request, way, this.#options);
    const ready = () => this.#courier.ready(way);
    const ask = () =>
      repeat(
        (count) => this.#courier.deliver(action, request, wayOfTry(action, way, count)),
        ready,
        way,
        tries,
      );
    const hasOwnTries = way.noRetries || way.maxRetries !== undefined;
    return isRead(action, request) && !hasOwnTries ? whenStarted(ask) : ask();
  }

  #kept(action: string, request: unknown, way: RequestOptions) {
    const kept = keptAnswer(this.cache, this.#options, action, request, way);
    if (!kept || !(way.cacheOverrides || this.isHome(this.settingsOf(way)))) return undefined;
    return { ...accepted(kept), fromCache: true };
  }
}
