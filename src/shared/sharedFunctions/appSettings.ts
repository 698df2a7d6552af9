import { nativeSettings } from "../../plugins/native-settings";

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
