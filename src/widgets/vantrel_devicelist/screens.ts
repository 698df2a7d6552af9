/*
 * States which options each screen path of the device list takes, and adds these paths to the
 * runtime's Screens interface.
 */
import type { DeviceModel, DhcpModel } from "../../extensions/models/devicelist/deviceModel";
import { screen } from "../../runtime/screenPaths";

interface Origin {
  /** Back leads to where the user came from, once. */
  isComingFromMotionManageDevices?: boolean;
}

const screens = {
  vantrel_devicelist: screen<Origin>(),
  "vantrel_devicelist/detail": screen<Origin & { model: DeviceModel | undefined }>(),
  "vantrel_devicelist/editDeviceIcon": screen<{ model: DeviceModel }>(),
  "vantrel_devicelist/helpInfo": screen(),
  "vantrel_devicelist/offline": screen(),
  "vantrel_devicelist/reserved": screen<{ model: DhcpModel; deviceModel: DeviceModel }>(),
};

/**
 * An interface can extend a named type but not a typeof expression, hence the alias. A path added
 * to screens is thereby declared too.
 */
type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
