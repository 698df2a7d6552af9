import { type HttpRequest, type HttpResponse, httpClient, TransportFailure } from "../../plugins/http-client";
import { exchange } from "../../vrex-js/exchange";
import { Failure, isFailure } from "../../vrex-js/failure";
import { Gate } from "../../vrex-js/gate";
import { type SideEffect, transactionPath, type VrexAnswer } from "./actions";
import type { DeviceInfo } from "./actions/core";
import type { LanSettingsRequest, WanStatus } from "./actions/router";
import { type Accepted, accepted, asAnswer, sideEffectsOf } from "./answer";
import { hasCredentials, isRelayed } from "./authorize";
import type { AnswerCache } from "./cache";
import { checked, loadSchemas } from "./check";
import type { ClientOptions, RequestOptions, RequestSettings } from "./contract";
import type { RouterIdentities } from "./identities";
import { isWanOnly, waitOut } from "./interruption";
import { keepAnswer, mayKeep } from "./kept";
import { rememberOnHttps } from "./knownOnHttps";
import { hasLine } from "./line";
import { isRead, isRepeatable, pathsOf } from "./reads";
import { holdsSecrets } from "./secrets";

/** Timeouts of one attempt, in milliseconds. Some writes take the router a long time. */
const quick = 10_000;
const thorough = 30_000;
const slowActions: Record<string, number> = {
  "/nodes/smartmode/SetDeviceMode": 150_000,
  // A parent answers only after its own Bluetooth exchange with the child.
  "/nodes/setup/GetDeviceID": thorough,
  "/nodes/plyvo/GetSlaveSetupStatus": thorough,
};

const deviceInfo = "/core/GetDeviceInfo";

const anonymous = ({ url }: RequestSettings): RequestSettings => ({ url, headers: {} });

/** The serial number that an answer names, alone or as a member of a transaction. */
function serialNumberIn(action: string, request: unknown, answer: VrexAnswer): string | undefined {
  const answers = action === transactionPath ? answer.responses : [answer];
  const info = answers?.[pathsOf(action, request).indexOf(deviceInfo)]?.output;
  return (info as Partial<DeviceInfo> | undefined)?.serialNumber;
}

/**
 * A router's certificate is self-signed: the shell is told to accept the one that the address shows now. That may be
 * another router's, on whose Wi-Fi the phone has just landed, so no secret goes this way. Without it such a request is
 * lost, and the address has to say anew who it is.
 */
async function sendAccepting(request: HttpRequest): Promise<HttpResponse> {
  try {
    return await httpClient.send(request);
  } catch (error) {
    if (!(error instanceof TransportFailure) || error.reason !== "certificate") throw error;
    await httpClient.acceptRouterCertificate(new URL(request.url).hostname);
    return httpClient.send(request);
  }
}

/** What the courier needs of the client. It is read anew for every request. */
interface Dispatcher {
  readonly cache: AnswerCache;
  readonly identities: RouterIdentities;
  getOptions(): ClientOptions;
  settingsOf(way: RequestOptions): RequestSettings;
  isHome(settings: RequestSettings): boolean;
  followRouter(address: string): void;
}

/** Sends one request to the router, and resolves with its answer once the answer's side effects are over. */
export class Courier {
  readonly gate = new Gate();
  readonly #client: Dispatcher;
  readonly #inFlight = new Map<string, Promise<VrexAnswer>>();
  /** The last response text of each action, with its parsed value */
  readonly #said = new Map<string, { text: string; answer: unknown }>();
  /** Pending while a write has disconnected the phone. Resolves with whether the router came back. */
  #interruption: Promise<boolean> | undefined;

  constructor(client: Dispatcher) {
    this.#client = client;
  }

  /** Holds a request back while the client is paused. */
  async ready({ disablePause }: RequestOptions): Promise<void> {
    if (!disablePause) await this.gate.pass();
  }

  /** A request lost to an interruption that the app caused is sent again when the router is back. */
  async deliver(action: string, request: unknown, way: RequestOptions): Promise<Accepted> {
    try {
      return await this.#ask(action, request, way);
    } catch (error) {
      const interruption = this.#interruption;
      if (!interruption || !isFailure(error) || error.kind !== "lost") throw error;
      const waits = !way.noRetries && !way.disablePause && isRepeatable(action, request);
      if (!waits || !(await interruption)) throw new Failure("interrupted", error);
      await this.ready(way);
      return this.#ask(action, request, way);
    }
  }

  async #ask(action: string, request: unknown, way: RequestOptions): Promise<Accepted> {
    const settings = this.#client.settingsOf(way);
    if (!settings.url) throw new Failure("lost", { error: "ErrorLocalNoWifi" });
    return isRead(action, request)
      ? accepted(await this.#read(action, request, way, settings))
      : this.#write(action, request, way, settings);
  }

  /** Identical concurrent reads share one request. */
  #read(
    action: string,
    request: unknown,
    way: RequestOptions,
    settings: RequestSettings,
  ): Promise<VrexAnswer> {
    const { cache } = this.#client;
    const { generation } = cache;
    const keeps = mayKeep(action, way) && this.#client.isHome(settings);
    const { callUUID } = this.#client.getOptions();
    const key = JSON.stringify([action, request, settings, way.timeout, keeps, generation, callUUID]);
    const inFlight = this.#inFlight.get(key);
    if (inFlight) return inFlight;

    const answer = this.#transmit(action, request, way, settings)
      .then((answer) => {
        const isCurrent = keeps && generation === cache.generation;
        if (isCurrent) keepAnswer(cache, this.#client.getOptions(), action, request, answer);
        return answer;
      })
      .finally(() => this.#inFlight.delete(key));
    this.#inFlight.set(key, answer);
    return answer;
  }

  /** A read in flight during a write may be stale, so it is neither cached nor shared with later callers. */
  async #write(
    action: string,
    request: unknown,
    way: RequestOptions,
    settings: RequestSettings,
  ): Promise<Accepted> {
    const { cache } = this.#client;
    const raw = await this.#transmit(action, request, way, settings).finally(() => cache.generation++);
    const override = way.overrideVrexResult ?? this.#client.getOptions().overrideVrexResult;
    const answer = override?.(raw) ?? raw;
    const { ipAddress } = request as Partial<LanSettingsRequest>;
    const moves =
      action === "/router/SetLANSettings" && answer.result === "OK" && this.#client.isHome(settings);
    if (moves && ipAddress) this.#client.followRouter(ipAddress);

    const sideEffects = sideEffectsOf(answer);
    const isBack = sideEffects.length === 0 || (await this.#interrupt(sideEffects, way));
    const result = accepted(answer);
    if (!isBack) throw new Failure("interrupted", { result: "failed_to_reconnect_to_router" });
    return result;
  }

  async #interrupt(sideEffects: readonly SideEffect[], way: RequestOptions): Promise<boolean> {
    const options = this.#client.getOptions();
    const isRemote = isRelayed(this.#client.settingsOf(way));
    // A WAN change leaves a local router reachable, and counts as saved whether or not the internet returns.
    const isOnlyInternet = isWanOnly(sideEffects) && !isRemote;
    if (isOnlyInternet && options.skipWANReconnectPolling) return true;
    const endSuspension = this.#client.identities.suspend();
    const interruption = waitOut(sideEffects, options, way, isRemote, (probe) =>
      isOnlyInternet ? this.#isOnline(way, probe) : this.#isRouterBack(way, probe),
    ).finally(endSuspension);
    this.#interruption = interruption;
    const isBack = await interruption;
    if (this.#interruption === interruption) this.#interruption = undefined;
    return isBack || isOnlyInternet;
  }

  /** Checks that the same router answers: the phone may have joined another router's Wi-Fi. */
  async #isRouterBack(way: RequestOptions, probe: RequestOptions): Promise<boolean> {
    try {
      const settings = this.#client.settingsOf(way);
      const isRemote = isRelayed(settings);
      const answer = await this.#post(deviceInfo, {}, probe, isRemote ? settings : anonymous(settings));
      const meant = isRemote ? "" : settings.serialNumber || this.#client.getOptions().route?.serialNumber;
      return answer.result === "OK" && (!meant || meant === serialNumberIn(deviceInfo, {}, answer));
    } catch {
      return false;
    }
  }

  async #isOnline(way: RequestOptions, probe: RequestOptions): Promise<boolean> {
    try {
      const answer = await this.#transmit("/router/GetWANStatus", {}, probe, this.#client.settingsOf(way));
      return answer.result === "OK" && hasLine(answer.output as WanStatus);
    } catch {
      return false;
    }
  }

  /** A local request that carries a secret or names a router leaves only for the router that is meant. */
  async #transmit(
    action: string,
    request: unknown,
    way: RequestOptions,
    settings: RequestSettings,
  ): Promise<VrexAnswer> {
    const isGuarded = hasCredentials(settings) || way.serialNumber !== undefined || holdsSecrets(request);
    if (isGuarded && !isRelayed(settings)) {
      const timeout = Math.min(way.timeout ?? quick, quick);
      const check = () => this.#post(deviceInfo, {}, { timeout }, anonymous(settings));
      await this.#client.identities.confirm(settings.url, settings.serialNumber, check);
    }
    return this.#post(action, request, way, settings);
  }

  async #post(
    action: string,
    request: unknown,
    way: RequestOptions,
    settings: RequestSettings,
  ): Promise<VrexAnswer> {
    const { url, headers } = settings;
    const isSecure = url.startsWith("https:") && !isRelayed(settings);
    const isSecret = hasCredentials(settings) || holdsSecrets(request);
    const isQuick = action !== transactionPath && isRead(action, request);
    const outgoing: HttpRequest = {
      method: "POST",
      url,
      headers: {
        ...headers,
        "Content-Type": "application/json",
        "X-VREX-Action": this.#client.getOptions().baseUrl + action,
      },
      body: JSON.stringify(request),
      timeout: way.timeout ?? slowActions[action] ?? (isQuick ? quick : thorough),
    };
    loadSchemas(action, request);
    const { identities } = this.#client;
    const record = identities.recorder(url);
    const { status, body } = await exchange(outgoing, {
      send: isSecure && !isSecret ? sendAccepting : httpClient.send,
      parse: (text) => this.#parse(action, text),
    }).catch((failure: unknown) => {
      // The phone may have fallen onto another network before it reports so.
      identities.forget(url);
      throw failure;
    });
    const answer = await checked(action, request, asAnswer(status, body));
    const serialNumber = serialNumberIn(action, request, answer);
    if (serialNumber && isSecure) rememberOnHttps(serialNumber);
    if (serialNumber && !hasCredentials(settings)) record(serialNumber);
    return answer;
  }

  /** Returns the same object for the same response text, so that callers can detect "no change" by identity. */
  #parse(action: string, text: string): unknown {
    const last = this.#said.get(action);
    if (last?.text === text) return last.answer;
    const answer: unknown = JSON.parse(text);
    this.#said.set(action, { text, answer });
    return answer;
  }
}
