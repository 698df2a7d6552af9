import {
  type HttpRequest,
  type HttpResponse,
  TransportFailure,
} from "../../src/plugins/http-client/definitions";
import type { World } from "../world";

type PluginCall = (...args: never[]) => unknown;

/** The phone on which the app runs: its plugins, and the network on which it stands. */
export class Phone {
  readonly #world: World;
  /** The Wi-Fi network that the phone has joined. */
  wifi: string | undefined;
  readonly services: Record<string, Record<string, PluginCall>>;

  constructor(world: World) {
    this.#world = world;
    this.wifi = world.router.networkName;
    this.services = {
      HttpClientPlugin: {
        send: (request: HttpRequest) => this.send(request),
        acceptRouterCertificate: () => undefined,
      },
    };
  }

  /** One plugin call of the app. */
  async exec(service: string, action: string, args: readonly unknown[]): Promise<unknown> {
    const call = this.services[service]?.[action];
    if (!call) throw new Error(`the phone has no ${service}.${action}`);
    return call(...(args as never[]));
  }

  /** A request reaches a router only from that router's own Wi-Fi. */
  async send(request: HttpRequest): Promise<HttpResponse> {
    const { hostname } = new URL(request.url);
    const router = this.#world.routers.find(({ address }) => address === hostname);
    if (router && router.networkName !== this.wifi) throw new TransportFailure("refused");
    if (!router && !this.#world.internet.up) throw new TransportFailure("offline");
    return this.#world.carry(request);
  }
}
