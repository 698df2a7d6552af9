import { networkInformation } from "../../plugins/network-information";
import { hasNetworkManager, networkManager } from "../../plugins/network-manager";
import { hasPlugin } from "../../plugins/shell";
import type { PhoneConnection } from "../discoveredRouters/discoveredRouters";
import type { ConnectionRecord } from "./connectionRecord";
import type { Situation } from "./situation";

/** What a phone says in place of a network's name that the app may not know. */
export const unknownName = "<unknown ssid>";

/** What the phone itself says of its network. */
export class Phone {
  readonly #situation: Situation;
  readonly #connection: ConnectionRecord;

  constructor(situation: Situation, connection: ConnectionRecord) {
    this.#situation = situation;
    this.#connection = connection;
  }

  getConnection(): PhoneConnection {
    return this.#situation.sandbox.discoveredRouters.getConnection();
  }

  /** Asks again how the phone is connected. */
  async refreshConnection(): Promise<void> {
    this.#situation.sandbox.discoveredRouters.connectionType = await networkInformation.getInfo();
  }

  /** The name of the Wi-Fi; null when the phone does not tell, undefined when it cannot. */
  async getSSID(): Promise<string | null | undefined> {
    if (!hasPlugin("NetworkManagerPlugin")) return undefined;
    const ssid = this.#plain(await networkManager.getSSID());
    this.#connection.setSSID(ssid);
    return ssid;
  }

  /** Each system has its own way not to tell. */
  #plain(ssid: string | null): string | null {
    const { wifi } = this.getConnection();
    if (!wifi) return ssid === unknownName ? null : ssid;
    const { os } = this.#situation.sandbox.device;
    const isPlaceholder = os === "ios" && ["", "Wi-Fi", "WLAN"].includes(ssid ?? "");
    return isPlaceholder && needsLocationPermission(this.#situation) ? unknownName : ssid;
  }

  async isWifiOn(): Promise<boolean | undefined> {
    return hasNetworkManager() ? networkManager.isWiFiRadioOn() : undefined;
  }

  async isWifiOnAndConnected(): Promise<boolean | undefined> {
    return hasNetworkManager() ? networkManager.isWiFiOnAndConnected() : undefined;
  }

  /** Whether a router on the phone's network could be reached at all */
  async isLocalCallOnlyAvailable(): Promise<boolean> {
    return this.getConnection().wifi || (await this.isWifiOnAndConnected()) === true;
  }
}

/** Phones tell the name of the Wi-Fi only to apps that may know where they are. */
const needsFrom = (situation: Situation, android: number, ios: number): boolean => {
  const { os, version } = situation.sandbox.device;
  const number = Number.parseFloat(version);
  return (os === "android" && number >= android) || (os === "ios" && number >= ios);
};

export const needsLocationServiceOn = (situation: Situation) => needsFrom(situation, 8.1, 13);
export const needsLocationPermission = (situation: Situation) => needsFrom(situation, 6, 13);
