import type { HttpRequest, HttpResponse } from "../src/plugins/http-client/definitions";
import { TransportFailure } from "../src/plugins/http-client/definitions";
import { Cloud } from "./cloud/cloud";
import { RequestLog } from "./log";
import { Phone } from "./phone/phone";
import { Router } from "./router/router";

/** Takes a request from the phone to where it goes. In the browser's home that is a real socket. */
export type Carrier = (request: HttpRequest) => Promise<HttpResponse>;

/**
 * One home: its internet line, its routers, the phone and the cloud. Time is whatever `Date` and `setTimeout`
 * say, so a unit test's virtual clock rules it.
 */
export class World {
  readonly internet = { up: true };
  readonly log = new RequestLog();
  readonly cloud = new Cloud(this);
  readonly routers: Router[] = [new Router(this)];
  readonly phone = new Phone(this);
  carry: Carrier = (request) => this.deliver(request);

  /** The router of this home; others are a neighbour's, or new ones. */
  get router(): Router {
    return this.routers[0] as Router;
  }

  /** Hands a request to the router or the cloud that answers at its address. */
  async deliver(request: HttpRequest): Promise<HttpResponse> {
    const { hostname } = new URL(request.url);
    const router = this.routers.find(({ address }) => address === hostname);
    if (router) return router.receive(request);
    if (hostname === this.cloud.host) return this.cloud.receive(request);
    throw new TransportFailure("host not found");
  }
}
