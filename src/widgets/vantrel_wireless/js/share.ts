/*
 * Opens the share dialog with names and passwords taken from the page's radio models, so that
 * unsaved changes are shared as they stand. On a mesh the tapped radio speaks for the one network.
 * On other routers the radios are looked up by band, and the dialog gets an entry for each one
 * found.
 */
import type { Radio } from "../../../extensions/models/wireless/radio";
import type { RadioCollection } from "../../../extensions/models/wireless/radioCollection";
import type { SharedNetwork, ShareNetworkOptions } from "../../../extensions/ui/dialogs/share";
import type { Sandbox } from "../../../runtime/sandbox";
import { t } from "../../../runtime/text/translate";
import { idOf } from "../../../shared/sharedFunctions/shareNetwork";

/** What stands on the page now, saved or not */
function passwordOf(radio: Radio): string {
  const { wpaPersonalSettings, wepSettings } = radio.get("settings");
  // With a `txKey` of 2 this reads `settings.wepSettings.key2`.
  const key = wepSettings && radio.getAt(`settings.wepSettings.key${wepSettings.txKey}`);
  // A WPA passphrase wins whenever there is one. The WEP key counts only without it, and a radio
  // with neither gives an empty string.
  return wpaPersonalSettings?.passphrase ?? String(key ?? "");
}

const network = (radio: Radio, name: string, password: string): SharedNetwork => ({
  networkName: { label: name, value: radio.get("settings.ssid") },
  password: { label: password, value: passwordOf(radio) },
});

/** Offers the networks as the page shows them, beginning with that of the tapped radio. */
export function shareRadios(sandbox: Sandbox, radios: RadioCollection, tapped: Radio): void {
  const options = sandbox.connectivity.isNodesRouter
    ? { defaultNetwork: network(tapped, t("Network Name"), t("Password")) }
    : networksByBand(radios, tapped);
  void new sandbox.dialog.Share({ selectedRadio: idOf(tapped), ...options }).open();
}

/** Those that are on. The tapped one is meant also while it is off. */
function networksByBand(radios: RadioCollection, tapped: Radio): ShareNetworkOptions {
  // Gives a falsy value when the band has no radio or its radio is off and was not tapped. The
  // spreads below then add no key at all for it.
  const find = (id: string, band: string) => {
    const radio = radios.find((candidate) => idOf(candidate) === id);
    return (
      (radio === tapped || radio?.get("settings.isEnabled")) &&
      network(radio, t("{0} Wi-Fi Name", [band]), t("{0} Password", [band]))
    );
  };
  const defaultNetwork = find("RADIO_2.4GHz", t("2.4 GHz"));
  const firstRadio = find("RADIO_5GHz", t("5 GHz"));
  const secondRadio = radios.defaults.isBandSteeringEnabled ? undefined : find("RADIO_5GHz_2", t("5 GHz-2"));
  return {
    ...(defaultNetwork && { defaultNetwork }),
    fiveGhzNetwork: { ...(firstRadio && { firstRadio }), ...(secondRadio && { secondRadio }) },
  };
}
