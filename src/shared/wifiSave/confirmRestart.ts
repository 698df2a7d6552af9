/*
 * Asks through an alert whether the Wi-Fi may restart, and hands the user's choice back as a
 * promised boolean.
 */
import { Alert } from "../../extensions/ui/dialogs/alert";
import { t } from "../../runtime/text/translate";

export const confirmWifiRestart = (): Promise<boolean> =>
  new Alert({
    title: t("These changes require restarting your Wi-Fi"),
    message: t("Your devices will temporarily disconnect and reconnect"),
    buttonLabels: { cancel: t("Cancel"), confirm: t("Continue") },
  }).ask();
