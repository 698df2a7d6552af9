import { codeOf } from "../machines/vrexBluetoothHelper";

const Errors = {
  /** The action that failed is sent again. */
  POLL: [
    "ErrorBTDataNotReady",
    "ErrorDeviceNotRegistered",
    "ErrorNoWANConnection",
    "ErrorWifiStatusNotReady",
    "_ErrorNotReady",
  ],
  /** The request and the query of its result are sent again. */
  RETRY: [
    "ErrorBTCentralAlreadyWorking",
    "ErrorBTCommandFailed",
    "ErrorBTCommunicationFailed",
    "ErrorBTConnectRequestFailed",
    "ErrorBTDisconnectRequestFailed",
    "ErrorBTGetPlyvoStatusRequestFailed",
    "ErrorBTPeripheralNotRespond",
    "ErrorBTRequestFailed",
    "ErrorBTScanRequestFailed",
    "ErrorBTStartPlyvoClientRequestFailed",
    "ErrorInvalidBTRequestId",
    "ErrorNonExistentPIN",
    "_ErrorUnexpected",
  ],
  /** The connection to the node is made again. */
  RESTART: [
    "ErrorBTConnectionLost",
    "ErrorBTNotConnected",
    "ErrorBTGetSlaveSetupStatusFailed",
    "ErrorUnknownDevice",
  ],
  /** Another process competes with the request. */
  QUIT: ["ErrorCloudProvisionAlreadyRunning"],
  /** The parent or the node does not know the action. */
  IGNORE: ["ErrorUnknownActionFromBT", "_ErrorUnknownAction"],
};

type ErrorClass = keyof typeof Errors;

/** How the helper reacts to a failure. A result may also be the name of a class. */
export function classOf(failure: unknown): ErrorClass | undefined {
  const code = codeOf(failure);
  return (Object.keys(Errors) as ErrorClass[]).find((name) => name === code || Errors[name].includes(code));
}
