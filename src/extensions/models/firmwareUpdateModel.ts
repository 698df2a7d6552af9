import type { FirmwareUpdateSettings as Settings } from "../../corvex-lib/corvex-vrex/actions/firmwareupdate";
import { create } from "../../runtime/create";
import { shareModels } from "./registry";
import { VantrelModel } from "./vantrelModel";

/** Whether and when the router updates itself. */
class FirmwareUpdateSettings extends VantrelModel<Settings> {
  override readonly getCommand = "/firmwareupdate/GetFirmwareUpdateSettings";
  override readonly setCommand = "/firmwareupdate/SetFirmwareUpdateSettings";
  override defaults = (): Settings => ({
    updatePolicy: "Manual",
    autoUpdateWindow: { startMinute: 0, durationMinutes: 240 },
  });

  override initialize(): void {
    super.initialize();
    this.on("complete", () => this.emit("complete.getFirmwareUpdateSettings", this));
  }

  override toJSON(): Settings {
    const { updatePolicy, autoUpdateWindow } = this.attributes;
    return { updatePolicy, autoUpdateWindow };
  }
}

interface Check {
  /** The update that waits for the router */
  availableUpdate: false | object;
  /** One entry for each node */
  firmwareUpdateStatus: false | { deviceUUID: string; availableUpdate?: object }[];
}

/** What the last look for updates found. The firmware update writes it, and the device list shows it. */
class FirmwareUpdateCheck extends VantrelModel<Check> {
  override defaults = (): Check => ({ availableUpdate: false, firmwareUpdateStatus: false });
}

export const GetFirmwareUpdateSettingsModel = create(FirmwareUpdateSettings);
export const firmwareUpdateCheck = create(FirmwareUpdateCheck);

const group = { GetFirmwareUpdateSettingsModel, firmwareUpdateCheck };

declare module "./registry" {
  interface SharedModels {
    firmwareUpdate: typeof group;
  }
}

shareModels("firmwareUpdate", group);
