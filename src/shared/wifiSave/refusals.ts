/*
 * Ties the router's error names for a network name or password to the form fields concerned and
 * the text to show there. `WifiPage` hands the table to the settings page it extends, for both
 * main and guest networks.
 */
import type { Refusals } from "../../extensions/views/settingsPage";
import { text } from "../../runtime/text/translate";

const otherName = text("Your router does not accept this name. Please choose another one.");
const otherPassword = text("Your router does not accept this password. Please choose another one.");

/** What only the router can tell about a network's name or password */
export const wifiRefusals: Refusals = {
  ErrorInvalidSSID: { paths: ["settings.ssid"], message: otherName },
  ErrorInvalidGuestSSID: { paths: ["guestSSID"], message: otherName },
  ErrorInvalidPassphrase: { paths: ["settings.wpaPersonalSettings.passphrase"], message: otherPassword },
  ErrorInvalidGuestPassword: { paths: ["guestPassword", "guestWPAPassphrase"], message: otherPassword },
};
