import * as v from "valibot";
import type { Radio, RadioInfo, RadioSettings } from "../../corvex-lib/corvex-vrex/actions/wirelessap";
import { networkManager } from "../../plugins/network-manager";
import { hasPlugin } from "../../plugins/shell";
import type { ConnectivityState } from "./state";

const StoredConnection = v.object({
  ssid: v.nullish(v.string()),
  radioInfo: v.array(v.object({ settings: v.object({ ssid: v.string() }) })),
});

/** What a phone says in place of a network's name that the app may not know. */
export const unknownName = "<unknown ssid>";

/** What opens a network; false for an open one. */
export function getSecurityTypePassword(settings: RadioSettings): string | false {
  const { security, wpaPersonalSettings, wepSettings } = settings;
  if (wpaPersonalSettings?.passphrase) return wpaPersonalSettings.passphrase;
  const key = security === "WEP" && wepSettings?.txKey && wepSettings[`key${wepSettings.txKey}` as "key1"];
  return key || false;
}

/**
 * The Wi-Fi that the phone is on, and the router's own as it was last read. Passwords stay in memory: a phone that
 * rejoins needs them.
 */
export class Phone {
  readonly #state: ConnectivityState;
  #ssid: string | null = null;
  #radios: readonly Radio[] = [];

  constructor(state: ConnectivityState) {
    this.#state = state;
  }

  /** The name of the Wi-Fi; null when the phone does not tell, undefined when it cannot. */
  async getSSID(): Promise<string | null | undefined> {
    if (!hasPlugin("NetworkManagerPlugin")) return undefined;
    const ssid = this.#plain(await networkManager.getSSID());
    this.setSSID(ssid);
    return ssid;
  }

  readonly setSSID = (ssid: string | null): void => {
    this.#ssid = ssid;
    this.#store();
  };

  readonly setRadios = ({ radios }: Partial<RadioInfo>): void => {
    if (!radios) return;
    this.#radios = radios;
    this.#store();
  };

  isOnOurs(ssid: string): boolean {
    return this.#radios.some(({ settings }) => settings.ssid === ssid);
  }

  /** The radio that the phone is on, else the router's first */
  getCurrentRadio(): Radio | undefined {
    return this.#radios.find(({ settings }) => settings.ssid === this.#ssid) ?? this.#radios[0];
  }

  /** The name under which the phone was last on the Wi-Fi, in this run or an earlier one */
  async lastName(): Promise<string> {
    const stored = await this.#state.sandbox.database.connectivity
      .get(StoredConnection, "connection")
      .catch(() => undefined);
    return stored?.ssid || stored?.radioInfo[0]?.settings.ssid || "";
  }

  /** Each system has its own way not to tell. */
  #plain(ssid: string | null): string | null {
    const { device, discoveredRouters } = this.#state.sandbox;
    if (!discoveredRouters.getConnection().wifi) return ssid === unknownName ? null : ssid;
    const isPlaceholder = device.os === "ios" && ["", "Wi-Fi", "WLAN"].includes(ssid ?? "");
    return isPlaceholder && this.#state.needsLocationPermission ? unknownName : ssid;
  }

  #store(): void {
    const radioInfo = this.#radios.map(({ settings: { ssid, security } }) => ({
      settings: { ssid, security },
    }));
    void this.#state.sandbox.database.connectivity.put("connection", { ssid: this.#ssid, radioInfo });
  }
}
