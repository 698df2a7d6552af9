/*
 * Switches network callbacks, device-list polling and global event listeners off when the app
 * pauses and on again when it resumes. Both directions read the shared situation at the moment of
 * the call, because a setup or an interruption changes how much may be touched. A resume during an
 * interruption is put off and runs again when that interruption ends.
 */
import { hasNetworkManager, networkManager } from "../../plugins/network-manager";
import { findGroup } from "../models/registry";
import type { Connectivity } from "./connectivity";
import { listenInFront } from "./listening";
import type { Situation } from "./situation";

/** The manager's part in the app's life: it rests while the app is in the background. */
export class Presence {
  readonly #situation: Situation;
  readonly #manager: Connectivity;
  /**
   * Defined exactly while the listeners are on; `isListening` has no other source.
   */
  #stopListening: (() => void) | undefined;
  #stopWaiting: (() => void) | undefined;

  constructor(situation: Situation, manager: Connectivity) {
    this.#situation = situation;
    this.#manager = manager;
  }

  get isListening(): boolean {
    return this.#stopListening !== undefined;
  }

  start(): void {
    if (this.#stopListening) console.warn("Global events are on already");
    else this.#stopListening = listenInFront(this.#situation, this.#manager);
  }

  stop(): void {
    if (!this.#stopListening) console.warn("Global events are off already");
    this.#stopListening?.();
    this.#stopListening = undefined;
  }

  pause(): void {
    if (hasNetworkManager()) networkManager.unregisterNetworkCallback();
    // A setup keeps its listeners and polling through a pause; only the network callback above is
    // dropped.
    if (this.#situation.isSetup) return;
    this.#poll("stopPolling");
    this.stop();
  }

  /** `isEditing`: fresh data must not disturb a form that is being filled in. */
  resume(options: { isEditing?: boolean }): void {
    const { sandbox, isInterrupted, isSetup } = this.#situation;
    if (hasNetworkManager()) networkManager.registerNetworkCallback();
    if (isInterrupted) {
      this.#stopWaiting ??= sandbox.globalEvent.once("uiInterruptionFinished", () => {
        // Cleared before the new call: if another interruption has begun by then, `??=` must find
        // the field empty to wait again.
        this.#stopWaiting = undefined;
        this.resume(options);
      });
      return;
    }
    // After a pause during a setup the listeners are still on, and `start` would only warn.
    if (!this.isListening) this.start();
    if (isSetup) {
      void sandbox.setupConnectivity.onResume();
      return;
    }
    this.#manager.checkConnection();
    sandbox.uiInterface.hideSpinner();
    if (!options.isEditing) this.#poll("startPolling");
  }

  /** Of the device list. The iPhone's host polls by itself. */
  #poll(operation: "startPolling" | "stopPolling"): void {
    const poll = findGroup("devicelist")?.[operation];
    const isOurs = this.#manager.connectivityMonitorStarted && !this.#manager.isNative;
    if (isOurs && typeof poll === "function") poll();
  }
}
