import type { SideEffect } from "../../corvex-lib/corvex-vrex/actions";
import type { Radio, RadioSettings } from "../../corvex-lib/corvex-vrex/actions/wirelessap";
import { networkManager } from "../../plugins/network-manager";
import { Failure } from "../../vrex-js/failure";
import { getSecurityTypePassword } from "./phone";
import type { ConnectivityState } from "./state";

export interface RejoinOptions {
  /** Defaults to the radio that the phone is on. */
  radio?: Radio | undefined;
  /** Milliseconds until the first try */
  delay?: number;
  /** Milliseconds between two tries */
  reconnectTime?: number;
  /** What the router said that the change would interrupt */
  sideEffects?: readonly SideEffect[];
}

/** True when the phone has rejoined; false when the attempt was cancelled. */
export type Rejoined = boolean | "Skipping reconnectToWiFi (not an Android device)";

const retries = 3;

/**
 * Takes an Android phone back to the router's Wi-Fi, which it may not find by itself: after a change of its name or
 * password it needs the new ones.
 */
export class Rejoin {
  readonly #state: ConnectivityState;
  /** Ends the attempt under way. */
  #stop: (() => void) | undefined;

  constructor(state: ConnectivityState) {
    this.#state = state;
  }

  /** Rejects with a reason if the phone cannot rejoin. A new call cancels the previous one. */
  async start(options: RejoinOptions = {}): Promise<Rejoined> {
    const { connectivity, device } = this.#state.sandbox;
    if (device.os !== "android") return "Skipping reconnectToWiFi (not an Android device)";
    const { sideEffects = [], reconnectTime = 30_000 } = options;
    const { settings } = options.radio ?? connectivity.getCurrentRadio() ?? {};
    if (!connectivity.isBehindRouter) throw failed("Skipping reconnectToWiFi isBehindRouter:false");
    if (!settings) throw failed("No settings available. Skip reconnect.");

    this.#stop?.();
    let isEnded = false;
    const ended = new Promise<void>((resolve) => {
      this.#stop = () => {
        isEnded = true;
        resolve();
      };
    });
    const pause = async (milliseconds: number) => {
      let timer: ReturnType<typeof setTimeout> | undefined;
      await Promise.race([ended, new Promise((resolve) => (timer = setTimeout(resolve, milliseconds)))]);
      clearTimeout(timer);
    };

    const isPersonal = /WPA.+Personal/.test(settings.security);
    await pause(options.delay || this.#usualDelay(sideEffects));
    for (let tries = 0; !isEnded; tries++) {
      if (await this.#join(settings, isPersonal)) return true;
      if (!isPersonal || tries >= retries) throw failed("The phone did not get back to the Wi-Fi.");
      await pause(reconnectTime);
    }
    return false;
  }

  end(): void {
    this.#stop?.();
    this.#stop = undefined;
  }

  /** Rejoins at the user's request. */
  async byHand(): Promise<void> {
    const { connectivity, dialog, device } = this.#state.sandbox;
    connectivity.clearAlerts();
    const wait = new dialog.Wait({}).open();
    const hasMoved = await connectivity.getRouterChanged();
    const isAndroid = device.os === "android";
    const isBack = !hasMoved || (isAndroid && (await this.start().then(Boolean, () => false)));
    if (isBack) connectivity.clearAlerts();
    wait.clear();
  }

  /** The time that the router's Wi-Fi usually needs to come back after these side effects. */
  #usualDelay(sideEffects: readonly SideEffect[]): number {
    if (sideEffects.length === 1 && sideEffects[0] === "WANInterruption") return 10_000;
    return this.#state.isInterrupted ? 20_000 : 1000;
  }

  async #join(settings: RadioSettings, isPersonal: boolean): Promise<boolean> {
    const { ssid, security } = settings;
    if (security.includes("Enterprise")) {
      console.log("Reconnection to WPA Enterprise not supported");
      throw failed("NOT_SUPPORTED");
    }
    // Joining the network that the phone is already on would disconnect it.
    const isThere =
      (await networkManager.isWiFiOnAndConnected()) && (await networkManager.getSSID()) === ssid;
    if (isThere) return true;
    const password = getSecurityTypePassword(settings) || "";
    if (isPersonal) return networkManager.connectToSVAP(ssid, password);
    return networkManager.connectToWiFi(ssid, password, security === "WEP" ? "WEP" : "OPEN");
  }
}

const failed = (error: string) => new Failure("lost", { error });
