import { deviceCollection } from "../../extensions/models/devicelist/deviceCollection";
import { parentalControlSettings } from "../../extensions/models/parentalControls/settings";
import { globalEvent } from "../../runtime/globalEvent";

declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    /** The rules were read or saved, and the devices are marked accordingly. */
    "parentalControls:update": [];
  }
}

/** Until the settings are read their limits are 0, and no rule fits any device. */
export const areSettingsKnown = (): boolean => parentalControlSettings.get("maxRuleMACAddresses") > 0;

/** Brings the rule list and the devices' marks in line with the settings. */
export function followSettings(): void {
  parentalControlSettings.verifyRuleMatchDevices(deviceCollection);
  for (const device of deviceCollection) device.setControlled();
  globalEvent.emit("parentalControls:update");
}

/** Reads the settings past the cache: another phone may have changed them. */
export async function readSettings({ isQuiet = true } = {}): Promise<void> {
  parentalControlSettings.chooseActions();
  parentalControlSettings.deleteCache();
  await parentalControlSettings.fetch({ isQuiet });
  followSettings();
}
