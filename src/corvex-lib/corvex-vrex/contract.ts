import type { CloudAuth } from "../../vrex-js/cloud-rest/auth";
import type { SideEffect, VrexAnswer } from "./actions";

/** A request succeeded. Never change an answer in place: others may hold it too. */
export interface Answer<Output = unknown> {
  result: "OK";
  output: Output;
  /** The answer comes from the cache. */
  fromCache?: true;
  sideEffects?: readonly SideEffect[];
}

/** A transaction succeeded: one answer for each member, in the order in which they were added. */
export interface TransactionAnswer {
  result: "OK";
  responses: readonly Answer[];
  fromCache?: true;
  sideEffects?: readonly SideEffect[];
}

/** The router on the phone's own network. */
export interface Route {
  address: string;
  /** "http" only for a router that was never seen on HTTPS */
  scheme?: "https" | "http";
  serialNumber?: string;
}

/** An admin password, or what the cloud client's `setAuth` returned. Nothing: no credentials. */
export type AuthValue = string | CloudAuth | undefined;

export interface RequestSettings {
  /** Where the request goes */
  url: string;
  /** The headers that carry the credentials */
  headers: Record<string, string>;
  /** The only router that may receive its secrets at a local address */
  serialNumber?: string | undefined;
}

/** Completes the settings of one request; what it returns replaces the client's own. */
export type Authorize = (settings: RequestSettings) => Partial<RequestSettings>;

export interface InterruptionHooks {
  /** Called when an answer's side effects disconnect the phone from the router. */
  uiInterruptionStarted?: (sideEffects: readonly SideEffect[]) => void;
  /** Follows every `uiInterruptionStarted`, however the interruption ended. */
  uiInterruptionFinished?: () => void;
}

/** How one request is repeated. */
export interface SendSettings {
  noRetries?: boolean;
  /** Repeat a failed request this often, refusals included; a refused password is never repeated. */
  maxRetries?: number;
  /** Milliseconds between two tries; without it the pause doubles from try to try. */
  retryDelay?: number;
  /** Repeat while the answer's output holds these values. */
  rejectResponse?: Record<string, unknown>;
  /** Repeat until the answer's output holds these values. */
  requiredResponse?: Record<string, unknown>;
  /** "admin" is the client's own: whoever is signed in is the router's administrator. */
  auth?: Authorize | "admin";
}

export interface RequestOptions extends SendSettings, InterruptionHooks {
  /** Milliseconds until one try counts as failed */
  timeout?: number;
  /** Send also while the client is paused. */
  disablePause?: boolean;
  /** The router that is meant, where it is not the signed-in one. The client's own credentials never follow it. */
  serialNumber?: string;
  /** Neither read nor write the cache. */
  noCaching?: boolean;
  /** False, or an action path mapped to false: like `noCaching`, for this request's answer. */
  supportedForCaching?: false | Record<string, boolean>;
  /** Answers by action path, returned instead of sending a request */
  cacheOverrides?: Record<string, VrexAnswer>;
  /** Transforms the answer before the client acts on it. */
  overrideVrexResult?: (answer: VrexAnswer) => VrexAnswer;
  /** The progress of a restart, in percent */
  uiRebootProgress?: (percent: number) => void;
  /** Milliseconds before the first poll for the router: a channel scan keeps its Wi-Fi unstable for minutes. */
  timeoutDelayWirelessCheck?: number;
}

/**
 * - `refreshCache`: request from the router, and cache the answer
 * - `useCache`: a cached answer of any age, if there is one
 * - `forceCache`: the same, since the native host keeps the cache current
 * - `false`: a cached answer while it is fresh
 */
export type CacheMode = "refreshCache" | "useCache" | "forceCache" | false;

interface CacheSettings {
  /** Milliseconds for which a cached answer is fresh */
  expirationTime?: number;
  /** False: requested from the router even under `useCache` */
  useOnStartup?: boolean;
}

export interface ClientOptions extends InterruptionHooks {
  /** Stands before every action path on the wire. */
  baseUrl: string;
  /** The router on the phone's own network, when there is one */
  route?: Route;
  /** Whether the phone is on Wi-Fi; unknown counts as yes. */
  isOnWifi?: () => boolean | undefined | Promise<boolean | undefined>;
  /** Changes with the phone's network, so that no read shares a request from before the change. */
  callUUID?: string;
  appCaching: CacheMode;
  /** Reads whose answers may be cached */
  supportedForCaching: Record<string, boolean>;
  cacheSettings: Record<string, CacheSettings>;
  /** How often a lost request is retried, and after how many milliseconds; 0 for the client's defaults */
  retry: number;
  retryDelay: number;
  /** Milliseconds for which the router's Wi-Fi may stay down after a change */
  timeoutDelayWirelessCheck: number;
  /** Milliseconds before the first poll of the internet connection after a change to it */
  timeoutDelayWANCheck: number;
  /** Do not wait for the internet connection after a change of it. */
  skipWANReconnectPolling?: boolean;
  /** Takes the phone back to the router's Wi-Fi. */
  connectToWiFiNetwork?: (sideEffects: readonly SideEffect[]) => unknown;
  overrideVrexResult?: (answer: VrexAnswer) => VrexAnswer;
}
