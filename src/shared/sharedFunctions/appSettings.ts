import { nothing } from "lit-html";
import { nativeSettings } from "../../plugins/native-settings";
import { device } from "../../runtime/device";
import { markup } from "../../runtime/text/translate";

/** Shows the app's own page in the phone's settings, where the user gives it permissions. */
export async function gotoAppSettings(): Promise<void> {
  if (!nativeSettings.isPresent) return;
  try {
    await nativeSettings.open("application_details");
    console.log("Settings has been opened successfully");
  } catch (error) {
    console.warn("Something failed trying to open the settings", error);
  }
}

/** Since iOS 14 an app reaches the local network only with the user's permission. */
export const needsLocalAccess = (): boolean =>
  device.os === "ios" && Number.parseInt(device.version, 10) >= 14;

/** Stands after the advice to connect to the router. A tap on `.appSettings` leads to the app's settings. */
export const localAccessHint = () =>
  needsLocalAccess()
    ? markup(
        'If you\'ve done this, <button class="appSettings">turn on local network access</button> in iOS settings.',
      )
    : nothing;
