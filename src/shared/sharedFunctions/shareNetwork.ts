import type { Radio } from "../../extensions/models/wireless/radio";
import type { RadioCollection } from "../../extensions/models/wireless/radioCollection";
import type { SharedNetwork, ShareNetworkOptions } from "../../extensions/ui/dialogs/share";
import type { Sandbox } from "../../runtime/sandbox";
import { t } from "../../runtime/text/translate";

type Radios = Iterable<Radio> & Pick<RadioCollection, "doSplitRadios" | "leaderOf">;

/** Some routers with two 5 GHz radios number the first one, too. */
export const idOf = (radio: Radio | undefined): string => radio?.get("radioID").replace(/_1$/, "") ?? "";

const network = (name: string, password: string, band?: string): SharedNetwork => ({
  networkName: { label: band ? t("{0} Network Name", [band]) : t("Network Name"), value: name },
  password: { label: band ? t("{0} Password", [band]) : t("Password"), value: password },
});

/**
 * Offers the name and password of the Wi-Fi, beginning with the radio that was tapped. Only the dashboard calls it: the
 * iPhone's host shows the web view for the dialog alone.
 */
export function showShareNetworkPopup(sandbox: Sandbox, radio: Radio | undefined, radios: Radios): void {
  const options = radios.doSplitRadios
    ? networksOf(radios)
    : radio && { defaultNetwork: network(radio.get("settings.ssid"), radio.getPassword()) };
  const { hideWebview } = sandbox.nativeCommunicationsManager;
  void new sandbox.dialog.Share({ selectedRadio: idOf(radio), hideWebview, ...options }).open();
}

/** A radio that carries the network of an earlier one is left out, except for the first 5 GHz one. */
function networksOf(radios: Radios): ShareNetworkOptions {
  const on = [...radios].filter((radio) => radio.get("settings.isEnabled"));
  const networkOf = (id: string, band: string): SharedNetwork | undefined => {
    const radio = [...radios].find((candidate) => idOf(candidate) === id);
    // Others may still carry the network of a radio that is off.
    if (!radio || !on.some((each) => each === radio || radios.leaderOf(each) === radio)) return undefined;
    if (id !== "RADIO_5GHz" && radios.leaderOf(radio)) return undefined;
    return network(radio.get("settings.ssid"), radio.getPassword(), band);
  };
  const defaultNetwork = networkOf("RADIO_2.4GHz", t("2.4 GHz"));
  const firstRadio = networkOf("RADIO_5GHz", t("5 GHz"));
  const secondRadio = networkOf("RADIO_5GHz_2", t("5 GHz-2"));
  const sixGhzNetwork = networkOf("RADIO_6GHz", t("6 GHz"));
  return {
    ...(defaultNetwork && { defaultNetwork }),
    fiveGhzNetwork: { ...(firstRadio && { firstRadio }), ...(secondRadio && { secondRadio }) },
    ...(sixGhzNetwork && { sixGhzNetwork }),
  };
}
