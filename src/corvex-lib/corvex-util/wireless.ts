import { vrex } from "../corvex-vrex";
import type { Radio, RadioInfo, RadioSettings } from "../corvex-vrex/actions/wirelessap";
import type { Answer } from "../corvex-vrex/contract";

/** The record of each kind of security. Only the one in use travels. */
const recordOf = (security: string): keyof RadioSettings | undefined => {
  if (/personal/i.test(security)) return "wpaPersonalSettings";
  if (/enterprise/i.test(security)) return "wpaEnterpriseSettings";
  return /wep/i.test(security) ? "wepSettings" : undefined;
};

function settingsRequest(settings: RadioSettings): RadioSettings {
  const { wpaPersonalSettings, wpaEnterpriseSettings, wepSettings, ...common } = settings;
  const records = { wpaPersonalSettings, wpaEnterpriseSettings, wepSettings };
  const own = recordOf(settings.security) as keyof typeof records | undefined;
  return { ...common, ...(own && records[own] && { [own]: records[own] }) };
}

/** The router's radios and what holds for all of them. */
export const getWirelessSettings = (): Promise<Answer<RadioInfo>> => vrex.send("/wirelessap/GetRadioInfo");

export function setWirelessSettings(wireless: RadioInfo): Promise<Answer> {
  const { isBandSteeringEnabled, bandSteeringMode } = wireless;
  return vrex.send("/wirelessap/SetRadioSettings", {
    radios: wireless.radios.map(({ radioID, settings }) => ({
      radioID,
      settings: settingsRequest(settings),
    })),
    ...(isBandSteeringEnabled !== undefined && { isBandSteeringEnabled }),
    ...(bandSteeringMode && { bandSteeringMode }),
  });
}

/** The second of two 5 GHz radios: where both are steered together, the first speaks for it. */
export const isSecondaryBandRadio = ({ radioID }: Pick<Radio, "radioID">): boolean =>
  radioID === "RADIO_5GHz_2";

export const has6GHzRadio = (radios: readonly Pick<Radio, "band">[]): boolean =>
  radios.some(({ band }) => band === "6GHz");

/**
 * Whether the radios of a mesh carry networks of their own, so that each has to be edited by itself. A 6 GHz radio
 * does not offer every security of the others, so its own says nothing.
 */
export function shouldSplitNodesRadios({ radios }: Pick<RadioInfo, "radios">): boolean {
  const networks = radios.map(({ band, settings }) =>
    JSON.stringify([
      settings.ssid,
      settings.wpaPersonalSettings?.passphrase,
      band === "6GHz" ? radios[0]?.settings.security : settings.security,
    ]),
  );
  return new Set(networks).size > 1;
}
