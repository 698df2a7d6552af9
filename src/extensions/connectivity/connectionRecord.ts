import type { Radio, RadioInfo, RadioSettings } from "../../corvex-lib/corvex-vrex/actions/wirelessap";
import type { Sandbox } from "../../runtime/sandbox";

declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    /** The Wi-Fi as it is about to be written: the phone will need the new password to get back. */
    radioInfo: [RadioInfo];
  }
}

interface StoredConnection {
  ssid: string | null;
  radioInfo: { settings: { ssid: string; security: string } }[];
}

/** What opens a network; false for an open one. */
export function getSecurityTypePassword(settings: RadioSettings): string | false {
  const { security, wpaPersonalSettings, wepSettings } = settings;
  if (wpaPersonalSettings?.passphrase) return wpaPersonalSettings.passphrase;
  const key = security === "WEP" && wepSettings?.txKey && wepSettings[`key${wepSettings.txKey}` as "key1"];
  return key || false;
}

/** The router's Wi-Fi and the one that the phone is on. Passwords stay in memory: a rejoining phone needs them. */
export class ConnectionRecord {
  readonly #sandbox: Sandbox;
  ssid: string | null = null;
  radios: readonly Radio[] = [];

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox;
  }

  readonly setSSID = (ssid: string | null): void => {
    this.ssid = ssid;
    this.#store();
  };

  readonly setRadios = ({ radios }: Partial<RadioInfo>): void => {
    if (!radios) return;
    this.radios = radios;
    this.#store();
  };

  /** The radio that the phone is on, else the router's first */
  readonly getCurrentRadio = (): Radio | undefined =>
    this.radios.find(({ settings }) => settings.ssid === this.ssid) ?? this.radios[0];

  /** The name under which the phone was last on the Wi-Fi, in this run or an earlier one */
  async lastName(): Promise<string> {
    const stored = await this.#sandbox.database.connectivity
      .get<StoredConnection>("connection")
      .catch(() => undefined);
    return stored?.ssid || stored?.radioInfo[0]?.settings.ssid || "";
  }

  #store(): void {
    const radioInfo = this.radios.map(({ settings: { ssid, security } }) => ({
      settings: { ssid, security },
    }));
    const { ssid } = this;
    void this.#sandbox.database.connectivity.put("connection", { ssid, radioInfo });
  }
}
