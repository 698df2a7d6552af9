import type { Radio } from "../../../extensions/models/wireless/radio";
import type { RadioCollection } from "../../../extensions/models/wireless/radioCollection";
import type { SharedNetwork, ShareNetworkOptions } from "../../../extensions/ui/dialogs/share";
import type { Sandbox } from "../../../runtime/sandbox";
import { t } from "../../../runtime/text/translate";

/** What stands on the page now, saved or not */
function passwordOf(radio: Radio): string {
  const { wpaPersonalSettings, wepSettings } = radio.get("settings");
  const key = wepSettings && radio.getAt(`settings.wepSettings.key${wepSettings.txKey}`);
  return wpaPersonalSettings?.passphrase ?? String(key ?? "");
}

const network = (radio: Radio, name: string, password: string): SharedNetwork => ({
  networkName: { label: name, value: radio.get("settings.ssid") },
  password: { label: password, value: passwordOf(radio) },
});

/** Offers the networks as the page shows them, beginning with that of the tapped radio. */
export function shareRadios(sandbox: Sandbox, radios: RadioCollection, tapped: Radio): void {
  const selectedRadio = tapped.get("radioID");
  const options = sandbox.connectivity.isNodesRouter
    ? { defaultNetwork: network(tapped, t("Network Name"), t("Password")) }
    : networksByBand(radios);
  void new sandbox.dialog.Share({ selectedRadio, ...options }).open();
}

function networksByBand(radios: RadioCollection): ShareNetworkOptions {
  const find = (id: string, band: string) => {
    const radio = radios.get(id);
    return (
      radio?.get("settings.isEnabled") &&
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
