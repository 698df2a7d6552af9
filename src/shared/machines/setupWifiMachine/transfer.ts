/*
 * Builds the two requests that carry a stored Wi-Fi over to a new router. Both functions go
 * through the new router's radios and look up the stored one by `radioID`, so a stored radio
 * without a counterpart gets no entry of its own. What is missing from the store is derived from
 * the other stored radios.
 */
import type {
  GuestRadio,
  SetGuestNetworkSettingsRequest,
} from "../../../corvex-lib/corvex-vrex/actions/guestnetwork";
import type {
  Radio,
  RadioSettings,
  SetRadioSettingsRequest,
} from "../../../corvex-lib/corvex-vrex/actions/wirelessap";
import type { StoredWifi } from "../setup/context";

/**
 * Leaves absent records out instead of listing them as undefined, which would overwrite the new
 * radio's own when spread over them.
 */
const securityOf = ({ wpaPersonalSettings, wpaEnterpriseSettings, wepSettings }: RadioSettings) => ({
  ...(wpaPersonalSettings && { wpaPersonalSettings }),
  ...(wpaEnterpriseSettings && { wpaEnterpriseSettings }),
  ...(wepSettings && { wepSettings }),
});

/** The new router's radios with the names and passwords of the old one's. */
export function transferRadios(
  radios: readonly Radio[],
  stored: StoredWifi["radios"],
): SetRadioSettingsRequest {
  return {
    radios: radios.map((radio) => {
      const old = stored.find(({ radioID }) => radioID === radio.radioID)?.settings;
      const taken = old ? forSameBand(radio, old) : forNewBand(radio, stored);
      // `taken` comes last to win over the radio's own settings, which stay wherever it says
      // nothing.
      return { radioID: radio.radioID, settings: { ...radio.settings, ...taken } };
    }),
  };
}

function forSameBand(
  { supportedModes, defaultMixedMode }: Radio,
  old: RadioSettings,
): Partial<RadioSettings> {
  const mode = supportedModes.includes(old.mode) ? old.mode : (defaultMixedMode ?? supportedModes.at(-1));
  return { ...(mode && { mode }), ssid: old.ssid, ...securityOf(old) };
}

/** A band that the old router did not have joins its one network, or gets a name of its own like the others. */
function forNewBand({ band }: Radio, stored: StoredWifi["radios"]): Partial<RadioSettings> {
  const [first, last] = [stored[0]?.settings, stored.at(-1)?.settings];
  // With nothing stored, the new radio keeps its settings.
  if (!first || !last) return {};
  const isOneNetwork = stored.every(({ settings }) => settings.ssid === first.ssid);
  return isOneNetwork
    ? { ssid: first.ssid, ...securityOf(first) }
    : { ssid: `${first.ssid}-${band}`, ...securityOf(last) };
}

export function transferGuests(
  radios: readonly GuestRadio[],
  stored: readonly GuestRadio[],
): SetGuestNetworkSettingsRequest {
  const isEnabled = stored.some((radio) => radio.isEnabled);
  return {
    isGuestNetworkEnabled: isEnabled,
    radios: radios.map((radio) => {
      const known = stored.find(({ radioID }) => radioID === radio.radioID) ?? { ...radio, isEnabled };
      // Takes out the two fields that are not settings to be sent.
      const { canEnableRadio: _can, unavailableReasons: _reasons, ...settings } = known;
      return settings;
    }),
  };
}
