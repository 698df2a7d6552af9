import type { DeviceEntry } from "../../src/corvex-lib/corvex-vrex/actions/devicelist";
import { featureState } from "../featureState";
import type { Router } from "./router";

/** By device id: `bots` are the clients that sense motion, `incapable` the child nodes that cannot. */
export const sensingOf = featureState("sensing", (_router: Router) => ({
  bots: [] as string[],
  incapable: [] as string[],
}));

/** The nodes, and the clients that were added to them */
export const motionDevicesOf = (router: Router): DeviceEntry[] =>
  router.devices.entries.filter(
    ({ nodeType, deviceID }) => nodeType || sensingOf(router).bots.includes(deviceID),
  );

/** The motion service's name for a device */
export const locationIdOf = (deviceID: string): string => `0x0002${deviceID.slice(-12).toUpperCase()}`;
