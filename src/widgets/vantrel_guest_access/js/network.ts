import type { GuestNetworksModel } from "../../../extensions/models/guestNetwork/guestNetwork";
import type { GuestRadio } from "../../../extensions/models/guestNetwork/guestRadio";
import type { Sandbox } from "../../../runtime/sandbox";
import { t } from "../../../runtime/text/translate";

/** The radios of a mesh carry one guest network: that of the first stands for all. */
export const networksOf = (network: GuestNetworksModel, isMesh: boolean): GuestRadio[] =>
  network.guestRadios.filter(({ band }) => !isMesh || band === "2.4GHz");

/** Offers the name and password of a guest network. */
export function shareGuestNetwork(
  { dialog }: Sandbox,
  network: GuestNetworksModel,
  radioID: string | undefined,
): void {
  const radio = network.guestRadios.find(({ id }) => id === radioID);
  const defaultNetwork = {
    networkName: { label: t("Wi-Fi Name"), value: radio?.get("guestSSID") ?? "" },
    password: { label: t("Wi-Fi Password"), value: network.sharedSettings.getPassword() },
  };
  void new dialog.Share({ defaultNetwork }).open();
}
