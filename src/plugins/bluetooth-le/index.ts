import { inTime } from "../../runtime/inTime";
import { callPlugin, hasPlugin, subscribePlugin } from "../shell";
import type { BluetoothLePlugin } from "./definitions";
import { webBluetoothLe } from "./web";

export * from "./definitions";

const service = "BluetoothLePlugin";

const ask = <Answer = void>(action: string, ...args: unknown[]) =>
  inTime(callPlugin<Answer>(service, action, ...args));

/** For operations that wait for the other device. */
const askDevice = (action: string, ...args: unknown[]) =>
  inTime(callPlugin(service, action, ...args), 15_000);

const shellBluetoothLe: BluetoothLePlugin = {
  isEnabled: () => ask("isEnabled"),
  // Has no time limit, like `requestAuthorization`: the user may take long to answer, and a
  // timeout would reject a request still on display.
  enable: () => callPlugin(service, "enable"),
  getAuthorizationStatus: () => ask("getAuthorizationStatus"),
  requestAuthorization: () => callPlugin(service, "requestAuthorization"),
  startScan: (services, onEvent) =>
    subscribePlugin(service, "startScan", [services], onEvent, ({ message }) =>
      onEvent({ status: "scanFailed", message }),
    ),
  stopScan: () => ask("stopScan"),
  connect: (address) => askDevice("connect", address),
  discover: (address) => askDevice("discover", address),
  // A failure of any kind arrives as "disconnected", without its message, so listeners have one
  // ending to handle.
  subscribe: (to, onNotification) =>
    subscribePlugin(service, "subscribe", [to], onNotification, () =>
      onNotification({ status: "disconnected" }),
    ),
  write: (to, value) => askDevice("write", to, value),
  disconnect: (address) => ask("disconnect", address),
  close: (address) => ask("close", address),
};

/**
 * Hides the differing parameter lists so that one wrapper can forward them all.
 */
type Operation = (...args: unknown[]) => unknown;

/** Each call goes to the shell's plugin, or to the stand-in where the shell has none. */
export const bluetoothLe = Object.fromEntries(
  (Object.keys(shellBluetoothLe) as (keyof BluetoothLePlugin)[]).map((name) => [
    name,
    (...args: unknown[]) =>
      ((hasPlugin(service) ? shellBluetoothLe : webBluetoothLe)[name] as Operation)(...args),
  ]),
) as unknown as BluetoothLePlugin;
