import {
  type HttpRequest,
  type HttpResponse,
  TransportFailure,
} from "../src/plugins/http-client/definitions";
import { Clock } from "./clock";
import { Cloud } from "./cloud/cloud";
import { motionHost } from "./cloud/motion/service";
import { type Home, harbourHome } from "./home";
import { RequestLog } from "./log";
import type { NewNode } from "./nodes/newNode";
import { Phone } from "./phone/phone";
import type { WifiNetwork } from "./phone/wifi";
import { Router } from "./router/router";
import { Staging } from "./staging";

/** Takes a request on the last stretch, to the router or the cloud. In the browser's home that is a real socket. */
export type Transport = (target: Router | Cloud, request: HttpRequest) => Promise<HttpResponse>;

/** One home: its internet line, its routers, the phone and the cloud, all on one clock. */
export class World {
  readonly internet = { up: true };
  readonly clock = new Clock();
  readonly log = new RequestLog(this.clock);
  readonly staging = new Staging();
  readonly cloud: Cloud;
  readonly routers: Router[];
  /** Nodes that were taken from their box here, whatever has become of them */
  readonly newNodes: NewNode[] = [];
  /** Networks of other people that the phone can receive */
  readonly otherNetworks: WifiNetwork[] = [
    { ssid: "Quayside Café", gateway: "10.20.0.1", phoneAddress: "10.20.0.57" },
  ];
  readonly phone: Phone;
  transport: Transport = (target, request) => target.receive(request);

  constructor(home: Home = harbourHome(), startTime?: number) {
    if (startTime) this.clock.startAt(startTime);
    this.cloud = new Cloud(this, home);
    this.routers = [new Router(this, home)];
    this.phone = new Phone(this);
    this.phone.events.on("network", () => this.#placePhone());
  }

  /** The router of this home; others are a neighbour's, or new ones. */
  get router(): Router {
    return this.routers[0] as Router;
  }

  /** Every Wi-Fi network on the air. */
  networks(): WifiNetwork[] {
    return [...this.routers.flatMap(({ networks }) => networks), ...this.otherNetworks];
  }

  /** Whom the phone reaches on a Wi-Fi: its router and those behind it. Guests reach the internet, but no router. */
  routersOn(wifi: string | undefined): Router[] {
    const router = this.routers.find(({ networks }) =>
      networks.some(({ ssid, isGuest }) => ssid === wifi && !isGuest),
    );
    return router ? this.routers.filter((other) => other === router || other.uplink === router) : [];
  }

  /** Whether the line behind a Wi-Fi works. Other people's networks have lines of their own. */
  hasInternet(wifi: string | undefined): boolean {
    return this.#senderOf(wifi)?.isOnline ?? true;
  }

  /** Carries a request of the phone; `via` is the Wi-Fi by which it leaves, if any. A dead router never answers. */
  async carry(request: HttpRequest, via?: string): Promise<HttpResponse> {
    const { hostname, protocol } = new URL(request.url);
    const target = this.routersOn(via).find(({ address }) => address === hostname);
    if (target) {
      if (protocol !== `${target.scheme}:`) throw new TransportFailure("refused");
      return this.phone.connections.router.carry(() => this.transport(target, request));
    }
    const isOnline = via === undefined ? this.phone.mobileData : this.hasInternet(via);
    // A router that warns of its factory settings shows its own page in place of any other.
    if (!isOnline || this.#senderOf(via)?.settings.unsecuredWiFiWarning)
      throw new TransportFailure("offline");
    if (![this.cloud.host, motionHost].includes(hostname)) throw new TransportFailure("host not found");
    return this.phone.connections.cloud.carry(() => this.transport(this.cloud, request));
  }

  end(): void {
    this.clock.stop();
  }

  #senderOf(wifi: string | undefined): Router | undefined {
    return this.routers.find(({ networks }) => networks.some(({ ssid }) => ssid === wifi));
  }

  /** The phone is a device of the home like any other: it shows up in the list where it has joined. */
  #placePhone(): void {
    for (const { devices, networks, state } of this.routers) {
      if (state === "off") continue;
      const joined = networks.find(({ ssid }) => ssid === this.phone.wifi);
      devices.setPhone(joined && (joined.isGuest ? "guest" : "home"));
    }
  }
}
