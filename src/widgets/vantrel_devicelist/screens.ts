import type { DhcpReservation } from "../../corvex-lib/corvex-vrex/actions/router";
import type { DeviceModel } from "../../extensions/models/devicelist/deviceModel";
import { screen } from "../../runtime/screenPaths";
import type { UnsavedChanges } from "./js/detail";

interface Origin {
  /** Back leads to where the user came from, once. */
  isComingFromMotionManageDevices?: boolean;
}

const screens = {
  vantrel_devicelist: screen<Origin>(),
  "vantrel_devicelist/detail": screen<
    Origin & { model: DeviceModel | undefined; unsavedChanges?: UnsavedChanges | undefined }
  >(),
  "vantrel_devicelist/editDeviceIcon": screen<{ unsavedChanges: UnsavedChanges }>(),
  "vantrel_devicelist/helpInfo": screen(),
  "vantrel_devicelist/offline": screen(),
  "vantrel_devicelist/reserved": screen<{
    /** With its place among the device's connections */
    reservation: DhcpReservation & { index: number };
  }>(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
