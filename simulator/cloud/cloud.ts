import type { HttpRequest, HttpResponse } from "../../src/plugins/http-client/definitions";
import { TransportFailure } from "../../src/plugins/http-client/definitions";
import type { Home } from "../home";
import type { Router } from "../router/router";
import type { Staged } from "../staging";
import type { World } from "../world";
import { Account, accountService } from "./accounts";
import { codeService, Tickets } from "./codes";
import { contentService } from "./content";
import { Messages, messageService } from "./messages";
import { motionHistory } from "./motion/history";
import { motionService } from "./motion/service";
import { type CloudNetwork, networkService, newNetwork } from "./networks";
import { phoneNumberService } from "./phoneNumbers";
import { Provisions, provisionService } from "./provisions";
import { relayService } from "./relay";
import { reportService } from "./reports";
import { securityService } from "./security";
import { CloudRefusal, type CloudService, readBody, refuse } from "./service";
import { statusService } from "./status";
import { Sessions, tokenService } from "./tokens";

const services: CloudService = {
  ...tokenService,
  ...codeService,
  ...contentService,
  ...accountService,
  ...networkService,
  ...phoneNumberService,
  ...provisionService,
  ...relayService,
  ...reportService,
  ...messageService,
  ...motionService,
  ...motionHistory,
  ...securityService,
  ...statusService,
};

/** The services as patterns; the one with the fewest variable parts wins. */
const routes = Object.entries(services)
  .sort(([one], [other]) => one.split("*").length - other.split("*").length)
  .map(([name, answer]) => ({ answer, pattern: new RegExp(`^${name.replaceAll("*", "([^/]+)")}$`) }));

/** The maker's cloud: accounts, who is signed in, their networks, and the way to their routers. */
export class Cloud {
  readonly host = "cloud.vantrel.example";
  readonly world: World;
  readonly accounts = new Map<string, Account>();
  readonly sessions: Sessions;
  readonly tickets: Tickets;
  readonly messages = new Messages();
  readonly networks: CloudNetwork[] = [];
  readonly provisions = new Provisions();
  isUp = true;
  /** What the relay says of a home that it does not reach; "_ErrorUnexpected" of one that has just gone offline */
  lostHome = "_ErrorUnknownTarget";
  /** What the gateway in front of the services answers in place of those whose paths begin so */
  outage: { service: string; status: number } | undefined;
  /** Milliseconds that mails and text messages are on their way */
  deliveryTime = 0;

  constructor(world: World, { owner, nodes: [node], wifi }: Home) {
    this.world = world;
    this.sessions = new Sessions(world.clock);
    this.tickets = new Tickets(world.clock);
    if (!owner || !node) return;
    const account = this.addAccount(owner.username, owner.password);
    Object.assign(account, { firstName: "Maya", lastName: "Lindqvist" });
    this.networks.push(newNetwork(owner.networkId, wifi.name, account, node));
  }

  addAccount(username: string, password: string): Account {
    const account = new Account(username, password);
    this.accounts.set(username, account);
    return account;
  }

  /** Sends a mail or a text message. Whoever wants to read it looks into the home's log. */
  write(to: string, subject: string, content: Record<string, unknown> = {}): void {
    const deliver = () => void this.world.log.add("mailbox", subject, { to, ...content });
    if (this.deliveryTime > 0) this.world.clock.after(this.deliveryTime, deliver);
    else deliver();
  }

  async receive(request: HttpRequest): Promise<HttpResponse> {
    const { pathname, searchParams } = new URL(request.url);
    const what = `${request.method} ${pathname}`;
    const body = readBody(request);
    const entry = this.world.log.add("cloud", what, body);
    const page = this.#gatewayPage(pathname);
    if (page) {
      entry.result = String(page.status);
      return page;
    }
    const fault = this.world.staging.take(what);
    if (fault?.silent) return new Promise<never>(() => {});
    if (fault?.cut === "request") throw new TransportFailure("refused");
    const answer =
      fault?.result === "OK"
        ? { status: 200, body: fault.output }
        : await this.#answer(what, searchParams, new Headers(request.headers), body, fault);
    if (fault?.delay) await this.world.clock.sleep(fault.delay);
    if (fault?.cut === "answer") throw new TransportFailure("refused");
    entry.result = String(answer.status);
    return { ...answer, headers: { "content-type": "application/json" }, body: JSON.stringify(answer.body) };
  }

  /** The router that serves a network. */
  routerOf(networkId: string): Router | undefined {
    return this.world.routers.find((router) => router.networkId === networkId);
  }

  /** Whether a router may trust a token that came over its own Wi-Fi: it must be its owner's. */
  vouches(authorization: string | undefined, { networkId, judgesTokens }: Router): boolean {
    const account = this.sessions.accountOf(authorization?.match(/^Token (.+)$/)?.[1]);
    const network = this.networks.find((candidate) => candidate.networkId === networkId);
    return judgesTokens && account !== undefined && network?.owner === account;
  }

  /** A router joins the account of a token. Returns the id of its new network. */
  claim(router: Router, token: string, friendlyName: string): string | undefined {
    const account = this.sessions.accountOf(token);
    if (!account) return undefined;
    const networkId = `network-${this.networks.length + 1}-${router.node.serialNumber}`;
    this.networks.push(
      newNetwork(networkId, friendlyName, account, router.node, this.world.clock.now() + 5000),
    );
    return networkId;
  }

  /** Pictures come from a server of their own. */
  #gatewayPage(path: string): HttpResponse | undefined {
    const { outage } = this;
    if (!outage || !path.startsWith(outage.service) || path.startsWith("/images/")) return undefined;
    const body = "<html><body><h1>The service is unavailable</h1></body></html>";
    return { status: outage.status, headers: { "content-type": "text/html" }, body };
  }

  async #answer(
    what: string,
    query: URLSearchParams,
    headers: Headers,
    body: Record<string, unknown>,
    fault?: Staged,
  ): Promise<{ status: number; body: unknown }> {
    if (!this.isUp) return { status: 503, body: { error: "TEMPORARILY_UNAVAILABLE" } };
    try {
      if (fault?.result) refuse(fault.result, fault.status);
      const route = routes.find(({ pattern }) => pattern.test(what)) ?? refuse("NOT_FOUND", 404);
      const params = (what.match(route.pattern) ?? []).slice(1).map(decodeURIComponent);
      const token = headers.get("Authorization") ?? undefined;
      const account = this.sessions.accountOf(token);
      // Also where none is needed. The relay has a word of its own for it.
      const isDead = !account && token && !token.startsWith("Basic ") && what !== "POST /VREX/";
      if (isDead || (!account && what.includes("/self"))) refuse("INVALID_SESSION_TOKEN", 401);
      return {
        status: 200,
        body: await route.answer({ cloud: this, params, query, headers, body, account }),
      };
    } catch (error) {
      if (!(error instanceof CloudRefusal)) throw error;
      return { status: error.status, body: error.body };
    }
  }
}
