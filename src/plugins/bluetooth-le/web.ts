/*
 * Answers for a browser: state queries resolve, stopping and closing do nothing, and whatever
 * needs a radio fails.
 */
import type { BluetoothLePlugin } from "./definitions";

const unavailable = (): never => {
  throw new Error("Bluetooth is not available");
};
/**
 * Being async, this turns the throw into a rejected promise; `startScan` and `subscribe` return no
 * promise and throw directly.
 */
const rejects = async () => unavailable();

/** A browser is a phone whose Bluetooth cannot be switched on. */
export const webBluetoothLe: BluetoothLePlugin = {
  isEnabled: async () => false,
  enable: rejects,
  getAuthorizationStatus: async () => "authorized",
  requestAuthorization: async () => "authorized",
  startScan: unavailable,
  stopScan: async () => {},
  connect: rejects,
  discover: rejects,
  subscribe: unavailable,
  write: rejects,
  disconnect: async () => {},
  close: async () => {},
};
