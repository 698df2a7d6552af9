import {
  guestNetworksCollection,
  guestNetworksModel,
  sharedSettings,
} from "../../../extensions/models/guestNetwork";
import type { GuestRadio } from "../../../extensions/models/guestNetwork/guestRadio";
import type { Sandbox } from "../../../runtime/sandbox";
import { t } from "../../../runtime/text/translate";

/** The guest network is held by several models, which are saved and changed back together. */
const models = () => [guestNetworksModel, sharedSettings, ...guestNetworksCollection];

export const hasEdits = (): boolean => models().some((model) => model.hasEdits);

/** The router has what is set now. */
export function preserveNetwork(): void {
  for (const model of models()) model.preserveState();
}

/** Back to what the router has */
export function restoreNetwork(): void {
  for (const model of models()) model.undo();
}

/** The radios of a mesh carry one guest network: that of the first stands for all. */
export const networksOf = (isMesh: boolean): GuestRadio[] =>
  guestNetworksCollection.filter(({ id }) => !isMesh || id === "RADIO_2.4GHz");

/** Offers the name and password of a guest network. */
export function shareGuestNetwork({ dialog }: Sandbox, radio: GuestRadio | undefined): void {
  const defaultNetwork = {
    networkName: { label: t("Wi-Fi Name"), value: radio?.get("guestSSID") ?? "" },
    password: { label: t("Wi-Fi Password"), value: sharedSettings.getPassword() },
  };
  void new dialog.Share({ defaultNetwork }).open();
}
