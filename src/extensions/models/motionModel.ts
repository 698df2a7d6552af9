import { VantrelModel } from "./vantrelModel";

// The router's side of motion sensing. Each model is made for one request.

type DeviceIDs = { deviceIDs?: string[] };

export class MotionSensingSettingsModel extends VantrelModel<{ isMotionSensingEnabled: boolean }> {
  override readonly getCommand = "/motionsensing/GetMotionSensingSettings";
  override readonly setCommand = "/motionsensing/SetMotionSensingSettings";
  override writesUnread = true;
  override defaults = () => ({ isMotionSensingEnabled: false });

  /** The router also answers with `configurationFile`, which must not be written back. */
  override toJSON() {
    return { isMotionSensingEnabled: this.attributes.isMotionSensingEnabled };
  }
}

/** The client devices that sense motion. The router calls them bots. */
export class MotionSensingActiveBot extends VantrelModel<DeviceIDs> {
  override readonly getCommand = "/motionsensing/GetActiveMotionSensingBots";
}

/** The client devices that the last scan found */
export class MotionSensingAvailableBots extends VantrelModel<DeviceIDs> {
  override readonly getCommand = "/motionsensing/GetAvailableMotionSensingBots";
}

/** The child nodes that can sense motion */
export class MotionSensingCapableSlaves extends VantrelModel<DeviceIDs> {
  override readonly getCommand = "/motionsensing/GetMotionSensingCapableSlaves";
}

export class MotionSensingBotScanning extends VantrelModel {
  override readonly setCommand = "/motionsensing/StartMotionSensingBotScanning";
}

export class MotionSensingBotScanningStatus extends VantrelModel<{
  remainingScanTime?: number | string;
  status?: string;
}> {
  override readonly getCommand = "/motionsensing/GetBotScanningStatus";
}

export class MotionSensingAddBots extends VantrelModel<DeviceIDs> {
  override readonly setCommand = "/motionsensing/AddMotionSensingBots";
}

export class MotionSensingRemoveBots extends VantrelModel<DeviceIDs> {
  override readonly setCommand = "/motionsensing/RemoveMotionSensingBots";
}
