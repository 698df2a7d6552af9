import type { Emitter } from "../../runtime/emitter";
import type { Sandbox } from "../../runtime/sandbox";
import type { UserCredentials } from "./credentials";

/**
 * What the connectivity manager expects of the two bodies that it loads late, after the first screen:
 * - `shared/machines/iceMachine` exports `createIceMachine(sandbox, options): IceMachine`
 * - `./overlays` exports `createOverlays(sandbox, situation): Overlays`
 *
 * `./nodeChecks` (from the same hand) has `checkNodeInternet`, `pollCheckNodeInternet`, `detectAndSetNodesWanPort` and
 * `fixMasterMode(sandbox, location)` as plain functions, for the manager to hand on.
 */

/** Finds out whether the router or the internet is offline, and helps. */
export interface IceMachine {
  /** The live record: a field written through it is seen by the machine's next guard. */
  readonly context: IceMachineContext;
  readonly event: Emitter<{ finished: [IceMachineContext]; error: [IceMachineContext] }>;
  readonly service: { send(event: string): void; readonly currentState: string };
}

export interface IceMachineContext {
  device: { routerName?: string; modelNumber?: string; [field: string]: unknown };
  credentials: UserCredentials;
  isBehindRouter?: boolean;
  isSetup?: boolean;
  isOffline?: boolean;
  [field: string]: unknown;
}

export interface IceMachineOptions {
  /** The global event of each transition, and the key under which the device record is stored */
  eventKey: "iceMachineConnectivity";
  device: IceMachineContext["device"];
  /** The live record itself */
  credentials: UserCredentials;
  maxRetries: number;
  internetConnectionRetries: number;
}

export type CreateIceMachine = (sandbox: Sandbox, options: IceMachineOptions) => IceMachine;

/**
 * Everything that lies over the screens when something cannot be reached. Whatever shows or ends an overlay writes
 * `sandbox.connectivity.inErrorState`; the manager announces the end (`connectivity:clear`).
 */
export interface Overlays {
  manageAlertView(name: string, options?: Record<string, unknown>): void;
  /** Clears the overlay that `manageAlertView` opened. The manager emits `connectivity:online` afterwards. */
  clearAlertUI(): void;
  /** The phone itself has no connection. */
  showOffline(): void;
  clearOffline(): void;
  openConnectivityPopup(name: string, callback?: (status: unknown) => void): void;
  closeConnectivityPopup(): void;
  openTroubleshooting(): void;
  closeTroubleshooting(): void;
  openShowMehow(options?: Record<string, unknown>): void;
  /** The send machine has given up: its `event` awaits `FATALERRORRESPONSE`. */
  showFatalError(variables: { event: Emitter; hasShownFatalErrorCount: number }): void;
}

/** When an overlay would only disturb. `Situation` is one of these. */
export interface OverlaySituation {
  readonly isInterrupted: boolean;
  readonly showsErrors: boolean;
  isInErrorState: boolean;
  /** A change of the app's own has not brought the phone back. The manager sets it: overlays then show at any time. */
  failedOnSideEffect: boolean;
}

export type CreateOverlays = (sandbox: Sandbox, situation: OverlaySituation) => Overlays;
