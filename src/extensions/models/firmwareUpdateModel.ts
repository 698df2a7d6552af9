import type {
  AvailableUpdate,
  FirmwareUpdateSettings as Settings,
  UpdateCheck,
} from "../../corvex-lib/corvex-vrex/actions/firmwareupdate";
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
  availableUpdate: false | AvailableUpdate;
  /** One entry for each node; false while no look has succeeded */
  firmwareUpdateStatus: false | UpdateCheck["firmwareUpdateStatus"];
}

/** What the last look for updates found. The firmware update writes it, and the device list shows it. */
class FirmwareUpdateCheck extends VantrelModel<Check> {
  override defaults = (): Check => ({ availableUpdate: false, firmwareUpdateStatus: false });

  get hasUpdate(): boolean {
    const { availableUpdate, firmwareUpdateStatus } = this.attributes;
    return Boolean(availableUpdate) || (firmwareUpdateStatus || []).some((node) => node.availableUpdate);
  }

  /** The update that waits for one node of a mesh */
  offerFor(deviceID: string): AvailableUpdate | undefined {
    const nodes = this.get("firmwareUpdateStatus") || [];
    return nodes.find((node) => node.deviceUUID === deviceID)?.availableUpdate || undefined;
  }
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
