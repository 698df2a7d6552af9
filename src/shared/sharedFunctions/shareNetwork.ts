import type { RadioInfo } from "../../corvex-lib/corvex-vrex/actions/wirelessap";
import type { Radio } from "../../extensions/models/wireless/radio";
import type { SharedNetwork, ShareNetworkOptions } from "../../extensions/ui/dialogs/share";
import type { Sandbox } from "../../runtime/sandbox";
import { t } from "../../runtime/text/translate";

interface Radios extends Iterable<Radio> {
  doSplitRadios: boolean;
  defaults: Partial<Pick<RadioInfo, "isBandSteeringEnabled">>;
}

const network = (name: string, password: string, band?: string): SharedNetwork => ({
  networkName: { label: band ? t("{0} Network Name", [band]) : t("Network Name"), value: name },
  password: { label: band ? t("{0} Password", [band]) : t("Password"), value: password },
});

/** Offers the name and password of the Wi-Fi, beginning with the radio that was tapped. */
export function showShareNetworkPopup(sandbox: Sandbox, radio: Radio | undefined, radios: Radios): void {
  const options = radios.doSplitRadios
    ? networksOf(radios)
    : radio && { defaultNetwork: network(radio.get("settings.ssid"), radio.getPassword()) };
  void new sandbox.dialog.Share({ selectedRadio: radio?.get("radioID") ?? "", ...options }).open();
}

/** With band steering on, the later radios carry the network of the first 5 GHz one. */
function networksOf(radios: Radios): ShareNetworkOptions {
  const isSteered = radios.defaults.isBandSteeringEnabled === true;
  const networkOf = (id: string, band: string): SharedNetwork | undefined => {
    const radio = [...radios].find((candidate) => candidate.get("radioID") === id);
    if (!radio?.get("settings.isEnabled")) return undefined;
    return network(radio.get("settings.ssid"), radio.getPassword(), band);
  };
  const defaultNetwork = networkOf("RADIO_2.4GHz", t("2.4 GHz"));
  const firstRadio = networkOf("RADIO_5GHz", t("5 GHz"));
  const secondRadio = isSteered ? undefined : networkOf("RADIO_5GHz_2", t("5 GHz-2"));
  const sixGhzNetwork = isSteered ? undefined : networkOf("RADIO_6GHz", t("6 GHz"));
  return {
    ...(defaultNetwork && { defaultNetwork }),
    fiveGhzNetwork: { ...(firstRadio && { firstRadio }), ...(secondRadio && { secondRadio }) },
    ...(sixGhzNetwork && { sixGhzNetwork }),
  };
}
