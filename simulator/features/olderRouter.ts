import { wizardOf } from "../phone/wizardWindow";
import { factoryPassword } from "../router/account";
import type { World } from "../world";

export const wizardOrders = {
  /** On the wizard's open page the user types into the fields with these labels, and taps a button. */
  wizardIsUsed(
    { phone }: World,
    { tap = "Next", type }: { tap?: string; type?: Record<string, string> } = {},
  ) {
    wizardOf(phone).use(tap, type);
  },
};

/** Puts a single router back into its factory state, as a model with a web wizard. The phone is on its Wi-Fi. */
export function unpackOlderRouter({ router, cloud, phone }: World): void {
  const ssid = "Vantrel04217";
  router.node.modelNumber = "RV6350";
  router.networkId = undefined;
  cloud.networks.length = 0;
  Object.assign(router.account, { password: factoryPassword, hint: "", isSetByUser: false });
  router.settings.unsecuredWiFiWarning = true;
  for (const radio of router.settings.radios.radios) radio.settings = { ...radio.settings, ssid };
  router.comeBack();
  phone.joinAsUser(ssid);
}
