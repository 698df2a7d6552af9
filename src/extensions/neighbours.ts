/**
 * Services that the shell already calls and that are still to be built. Each leaves this file when its own
 * extension declares it; until then a call to it is silent.
 */

import type { DeviceInfo } from "../corvex-lib/corvex-vrex/actions/core";

export interface Authentication {
  /** The login type of the signed-in user. */
  loggedIn: "local" | "cloud" | false;
  init(): void;
  /** Signs in again with what is stored, or opens the sign-in screens. */
  authorize(): Promise<unknown>;
  cloudLogin(credentials: Credentials, hideSpinner?: boolean): Promise<unknown>;
  logout(): unknown;
}

/** Everything needed to reach and open one router. */
export interface Credentials {
  loginType?: "local" | "cloud" | undefined;
  serialNumber?: string;
  tokenTimestamp?: number;
  token?: string;
  [field: string]: unknown;
}

export interface Connectivity {
  /** A connectivity overlay or alert is open. */
  readonly inErrorState: boolean;
  /** The router is the parent of a mesh. */
  readonly isNodesRouter?: boolean;
  hasResumed: boolean;
  appHasStarted: boolean;
  init(): void;
  getExistingCredentials(): Promise<Credentials | undefined>;
  getCredentials(): Credentials;
  setCredentials(fields: Partial<Credentials>): Promise<unknown>;
  startListeners(): void;
  startListening(): void;
  listenToWiFiChanges(): void;
  stopListenToWiFiChanges(): void;
  onPause(): void;
  onResume(options?: { isEditing?: boolean }): void;
  checkForVrexRouter(): Promise<unknown>;
  checkRouterSerialNumber(): boolean;
  failNetworkChanged(): void;
  failUnknownSession(): void;
  failWanConnection(): void;
  failAuthentication(response?: unknown): void;
  setCommunicationType(): Promise<unknown>;
  openTroubleshooting(): void;
  iceMachine?: InternetConnectionMachine;
  /** The phone is on the router's own network. */
  readonly isBehindRouter?: boolean;
  /** A setup runs. */
  readonly isSetup?: boolean;
  getConnection?(): { wifi: boolean; data: boolean; none: boolean; unknown: boolean };
  /** Takes the phone back to the router's Wi-Fi after so many milliseconds. */
  reconnectToWiFi?(options: { delay: number }): Promise<unknown>;
  endReconnect?(): void;
}

/** Finds out whether the router or the internet is offline, and helps. */
export interface InternetConnectionMachine {
  context: { device?: { routerName: string; modelNumber: string } };
  service: { send(event: "START" | "FORCETROUBLESHOOTING"): void };
}

/** Routers on the phone's network. */
export interface DiscoveredRouters {
  search(): Promise<unknown>;
  setLocal(ip: string): void;
  /** The router at home, when it has been verified. */
  getLocal?(): { info: Partial<DeviceInfo> } | false | undefined;
}

declare module "../runtime/sandbox" {
  interface Sandbox {
    authentication?: Authentication;
    connectivity?: Connectivity;
    discoveredRouters?: DiscoveredRouters;
  }
}
