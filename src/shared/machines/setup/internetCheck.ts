import { vrex } from "../../../corvex-lib/corvex-vrex";
import type { TableOf } from "../../../runtime/machine";
import { send } from "../bluetoothSendMachine";
import { error, finished, subMachine } from "../subMachine";
import { freshSetupContext, type SetupContext } from "./context";

const action = "/nodes/setup/GetInternetConnectionStatus";
const settings = {
  auth: "admin",
  maxRetries: 10,
  retryDelay: 3000,
  requiredResponse: { connectionStatus: "InternetConnected" },
} as const;

const requests = {
  readStatus: ({ device, isBluetoothSetup }: SetupContext) =>
    isBluetoothSetup ? send(device, action, settings) : vrex.send(action, {}, {}, settings),
};

const table: TableOf<
  SetupContext,
  "idle" | "readStatus" | "finished" | "error",
  "START",
  { requests: typeof requests }
> = {
  id: "internetCheck",
  initial: "idle",
  states: {
    idle: { on: { START: { target: "readStatus" } } },
    readStatus: { request: "readStatus", done: { target: "finished" }, failed: { target: "error" } },
    finished,
    error,
  },
};

/** Waits for the new parent's internet connection. It offers no help with the line. */
export const internetCheck = subMachine(table, { requests, context: freshSetupContext() }, {});
