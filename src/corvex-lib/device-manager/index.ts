import { DeviceManager } from "./deviceManager";

export { type ConnectionData, type DeviceData, isNameless, preferredOf, shownName } from "./describe";
export type { Device } from "./device";
export type { ListAnswer } from "./deviceManager";
export { findDeviceIcon } from "./icons";

/** The devices of the router in use */
export const deviceManager = new DeviceManager();
