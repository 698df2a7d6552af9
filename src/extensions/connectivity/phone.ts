import * as v from "valibot";
import type { Radio, RadioInfo, RadioSettings } from "../../corvex-lib/corvex-vrex/actions/wirelessap";
import { networkManager } from "../../plugins/network-manager";
import { hasPlugin } from "../../plugins/shell";
import type { ConnectivityState } from "./state";

const StoredConnection = v.object({
  ssid: v.optional(v.string()),
  radioInfo: v.array(v.object({ settings: v.object({ ssid: v.string() }) })),
});

/** The name that a phone reports when the app lacks the permission to read it. */
export const unknownName = "<unknown ssid>";

/** A network's passphrase or key; false for an open network. */
export function getSecurityTypePassword(settings: RadioSettings): string | false {
  const { security, wpaPersonalSettings, wepSettings } = settings;
  if (wpaPersonalSettings?.passphrase) return wpaPersonalSettings.passphrase;
  const key = security === "WEP" && wepSettings?.txKey && wepSettings[`key${wepSettings.txKey}` as "key1"];
  return key || false;
}

/** The phone's current Wi-Fi, and the router's radios as last read. Their passwords stay in memory for rejoining. */
export class Phone {
  readonly #state: ConnectivityState;
  #ssid: string | null = null;
  #radios: readonly Radio[] = [];

  constructor(state: ConnectivityState) {
    this.#state = state;
  }

  /** The Wi-Fi's name; null if the phone withholds it, undefined without the plugin. */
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

  /** Normalizes a name: each system has its own placeholder for a withheld one. */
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
