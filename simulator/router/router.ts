import { randomUUID } from "node:crypto";
import {
  type ActionPath,
  baseUrl,
  type SideEffect,
  transactionPath,
  type VrexAnswer,
} from "../../src/corvex-lib/corvex-vrex/actions";
import type { WanStatusName } from "../../src/corvex-lib/corvex-vrex/actions/router";
import type { HttpRequest, HttpResponse } from "../../src/plugins/http-client/definitions";
import { TransportFailure } from "../../src/plugins/http-client/definitions";
import type { Home, HomeNode } from "../home";
import { ParentRadio } from "../nodes/parentRadio";
import type { World } from "../world";
import { AdminAccount, factoryPassword, RecoveryKey } from "./account";
import { actions } from "./actions";
import { type AirNetwork, networksOf } from "./air";
import { Call } from "./call";
import { DeviceList } from "./devices";
import { Modem } from "./modem";
import { answerTo, deadlocks, type Member, membersOf } from "./protocol";
import { SecretWatch } from "./secretWatch";
import { Services, usualServices } from "./services";
import { type RouterSettings, usualSettings } from "./settings";

/** Of most members the path says all. */
const inLog = ({ path, request }: Member) =>
  Object.keys(request ?? {}).length > 0 ? { [path]: request } : path;

const never = () => new Promise<never>(() => {});

/** A mesh router with its nodes, its networks and the devices on them. */
export class Router {
  readonly world: World;
  readonly node: HomeNode;
  readonly services = new Services(usualServices);
  readonly account: AdminAccount;
  readonly recovery: RecoveryKey;
  readonly devices: DeviceList;
  readonly modem = new Modem();
  readonly radio = new ParentRadio(this);
  /** What a child needs to join: the secret of the access point, and its PIN among those that the server was given */
  readonly plyvo = { setupAP: randomUUID(), pins: new Set<string>() };
  settings: RouterSettings;
  /** Where it answers now. A new LAN address takes effect when the Wi-Fi is back. */
  address: string;
  /** Its network in the cloud, once it belongs to somebody */
  networkId: string | undefined;
  scheme: "https" | "http" = "https";
  /** The router on whose network this one hangs by cable */
  uplink: Router | undefined;
  /** A silent router is on the air but answers nothing. */
  state: "on" | "off" | "silent" = "on";
  isCablePlugged = true;
  /** The port that holds the modem's cable; the right one when it does not say */
  cablePort: number | undefined;
  hasExtraCable = false;
  isLineUp = true;
  isProvisioning = false;
  /** A transaction that fails half-way has not happened. Some routers only stop there, and keep what they have done. */
  undoesTransactions = true;
  /** Some routers restart their Wi-Fi whenever the settings of the line change. */
  restartsWifiWithLine = false;
  /** Milliseconds by which its clock is wrong */
  clockError = 0;
  restartCount = 0;
  readonly #watch = new SecretWatch(this);
  /**
   * Milliseconds that every answer and its interruptions take, and that pass before one begins. After a restart also
   * until it takes every read; from the line's return until it can judge an account's token, and knows the time; after a
   * write until its web server, which starts anew, takes connections
   */
  readonly timing = {
    answer: 0,
    notice: 300,
    wifi: 8000,
    wan: 5000,
    restart: 30_000,
    startUp: 12_000,
    reads: 0,
    tokens: 0,
    clock: 0,
    webServer: 0,
    updateCheck: 2000,
    update: 20_000,
  };
  #air: AirNetwork[] = [];
  #readyAt = 0;
  /** Its web server starts anew. */
  #refuses = false;
  #startedAt = 0;
  #isRenewing = false;
  #hasLineSince = 0;
  #knowsTime = true;
  #endOutage = () => {};
  #endRenewal = () => {};

  constructor(world: World, home: Home) {
    this.world = world;
    this.node = home.nodes[0] as HomeNode;
    this.account = new AdminAccount(home.router, world.clock);
    this.recovery = new RecoveryKey(home.router.recoveryKey, world.clock);
    this.settings = usualSettings(home);
    this.address = this.settings.lan.ipAddress;
    this.networkId = home.owner?.networkId;
    this.devices = new DeviceList(this, home.nodes, home.devices);
    this.#air = networksOf(this);
  }

  /** What it calls itself on its network; nothing while it does not answer. */
  get hostName(): string | undefined {
    if (this.state !== "on") return undefined;
    return this.settings.deviceMode === "Master" ? "master" : this.node.name;
  }

  /** The name of its Wi-Fi. */
  get networkName(): string {
    return this.settings.radios.radios[0]?.settings.ssid ?? "";
  }

  /** What can be received of it now. */
  get networks(): readonly AirNetwork[] {
    return this.#air;
  }

  /** A router has no battery: until it has asked for the time it counts from a day in 2018. */
  get now(): number {
    const now = this.world.clock.now();
    this.#knowsTime ||= this.#hasHadLineFor(this.timing.clock);
    return this.#knowsTime ? now + this.clockError : Date.UTC(2018, 0, 1) + now - this.#startedAt;
  }

  /** A router cannot tell a cable to a modem without power from none. */
  get hasLink(): boolean {
    return this.isCablePlugged && !this.modem.isOff;
  }

  get line(): WanStatusName {
    const { wan, wanPort } = this.settings;
    if (!this.hasLink || !this.isLineUp || (this.cablePort ?? wanPort) !== wanPort) return "Disconnected";
    return this.#isRenewing || !this.modem.accepts(wan) ? "Connecting" : "Connected";
  }

  /** The line as far as IPv4 goes: a router on a provider's IPv6 alone has none. */
  get ipv4Line(): WanStatusName {
    return this.modem.line === "IPv6" ? "Disconnected" : this.line;
  }

  /** It answers again after a restart, but cannot change its role yet. */
  get isStartingUp(): boolean {
    return this.world.clock.now() < this.#readyAt;
  }

  get isOnline(): boolean {
    return this.state === "on" && this.line === "Connected" && this.world.internet.up;
  }

  /** It can ask the cloud about an account's token. */
  get judgesTokens(): boolean {
    return this.#hasHadLineFor(this.timing.tokens);
  }

  /** How it refuses reads of services that are not up yet after a restart: only the later ones are known to it. */
  get lateRefusal(): "_ErrorUnexpected" | "_ErrorNotReady" | undefined {
    const age = this.world.clock.now() - this.#startedAt;
    if (age >= this.timing.reads) return undefined;
    return age < this.timing.reads / 2 ? "_ErrorUnexpected" : "_ErrorNotReady";
  }

  knows(action: string): boolean {
    return actions[action as ActionPath] !== undefined && this.services.answers(action);
  }

  /** A request from its own network. */
  async receive({ headers, body }: HttpRequest): Promise<HttpResponse> {
    if (this.#refuses) throw new TransportFailure("refused");
    const header = new Headers(headers);
    const action = header.get("X-VREX-Action")?.replace(baseUrl, "") ?? "";
    const authorization = header.get("X-VREX-Authorization") ?? undefined;
    this.#watch.checkHeader(authorization);
    const isAdmin = this.account.accepts(authorization) || this.world.cloud.vouches(authorization, this);
    const answer = await this.answer(action, JSON.parse(body || "{}"), isAdmin);
    if (this.timing.webServer > 0 && /\/Set\w+$/.test(action)) this.#restartWebServer();
    return { status: 200, headers: { "content-type": "application/json" }, body: JSON.stringify(answer) };
  }

  /** Any request, also one that the cloud has relayed. May never answer, as a real router may not. */
  async answer(action: string, request: unknown, isAdmin: boolean): Promise<VrexAnswer> {
    const { log, staging } = this.world;
    const members = membersOf(action, request);
    this.#watch.checkBody(members);
    const paths = members.map(({ path }) => path);
    const entry = log.add("router", action, action === transactionPath ? members.map(inLog) : request);
    const faults = new Map(
      [...new Set([action, ...paths])].flatMap((path) => {
        const fault = staging.take(path);
        return fault ? [[path, fault] as const] : [];
      }),
    );
    const { delay = 0, cut, silent } = Object.assign({}, ...faults.values());
    if (this.state !== "on" || silent || deadlocks(members)) return never();
    if (cut === "request") throw new TransportFailure("refused");

    const call = new Call(isAdmin);
    const answer = answerTo(this, action, members, call, faults);
    entry.result = answer.result;
    if (call.sideEffects.size > 0) {
      answer.sideEffects = [...call.sideEffects];
      const notice = this.timing.answer + this.timing.notice;
      this.world.clock.after(notice, () => this.#interrupt(call.sideEffects));
    }
    const duration = this.timing.answer + call.duration + delay;
    if (duration > 0) await this.world.clock.sleep(duration);
    if (cut === "answer") throw new TransportFailure("refused");
    return this.state === "on" ? answer : never();
  }

  /** Off and on again. An endless outage never ends by itself. */
  restart(milliseconds = this.timing.restart): void {
    this.restartCount++;
    this.state = "off";
    // Its own link to a central, and its radio's to a new node
    for (const { router, peripheral } of this.world.newNodes) {
      if (router === this || peripheral.central === this.radio) peripheral.dropLink();
    }
    this.#goOffAir(milliseconds);
  }

  /** The Wi-Fi comes back with the settings that were made before. */
  restartWifi(milliseconds = this.timing.wifi): void {
    if (this.state !== "off") this.#goOffAir(milliseconds);
  }

  /** A parent that belongs to an account does not keep the factory password. */
  secureAccount(): void {
    const { account, networkId, settings } = this;
    if (account.password !== factoryPassword || !account.isDefault) return;
    if (networkId === undefined || settings.deviceMode !== "Master") return;
    Object.assign(account, { password: randomUUID(), isRandom: true });
  }

  /** Ends any outage at once. `isSettled`: as if that had been long ago */
  comeBack({ isSettled = false } = {}): void {
    this.#endOutage();
    if (this.state === "off" && !isSettled) {
      this.renewLine();
      this.#startedAt = this.world.clock.now();
      this.#readyAt = this.#startedAt + this.timing.startUp;
      this.#knowsTime = this.timing.clock === 0;
    }
    this.state = "on";
    this.address = this.settings.lan.ipAddress;
    this.devices.reconnect();
    this.#air = networksOf(this);
    this.world.phone.look();
  }

  #restartWebServer(): void {
    this.#refuses = true;
    this.world.clock.after(this.timing.webServer, () => {
      this.#refuses = false;
    });
  }

  #interrupt(effects: ReadonlySet<SideEffect>): void {
    if (effects.has("WANInterruption")) this.renewLine();
    if (effects.has("DeviceRestart")) this.restart();
    else if (effects.has("WirelessInterruption")) this.restartWifi();
    else if (effects.has("DHCPRestart")) this.devices.reconnect();
  }

  #goOffAir(milliseconds: number): void {
    this.#endOutage();
    this.#air = [];
    this.world.phone.look();
    if (Number.isFinite(milliseconds)) {
      this.#endOutage = this.world.clock.after(milliseconds, () => this.comeBack());
    }
  }

  /** The line is "Connecting" for a while. */
  renewLine(): void {
    this.#endRenewal();
    this.#isRenewing = true;
    this.#endRenewal = this.world.clock.after(this.timing.wan, () => {
      this.#isRenewing = false;
      this.#hasLineSince = this.world.clock.now();
    });
  }

  #hasHadLineFor(milliseconds: number): boolean {
    return this.isOnline && this.world.clock.now() >= this.#hasLineSince + milliseconds;
  }
}
