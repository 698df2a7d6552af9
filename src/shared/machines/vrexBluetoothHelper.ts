import { vrex } from "../../corvex-lib/corvex-vrex";
import { sleep } from "../../runtime/sleep";
import { isFailure } from "../../vrex-js/failure";
import type { SetupContext, SetupDevice } from "./setup/context";

type Reactions = Readonly<Partial<Record<string, "retry" | "success">>>;

/** What a result code means for the step that got it. Any other code is final. */
const generalBTErrors: Reactions = {
  Error: "retry",
  ErrorBTCentralAlreadyWorking: "retry",
  ErrorBTRequestFailed: "retry",
  ErrorBTDataNotReady: "retry",
  ErrorBTGetVersionInfoRequestIsAlreadyInProgress: "retry",
  _ErrorAbortedAction: "retry",
  _ErrorInvalidInput: "retry",
  _ErrorInvalidOutput: "retry",
  _ErrorNotReady: "retry",
  _ErrorUnexpected: "retry",
};
const connectErrors: Reactions = {
  ...generalBTErrors,
  ErrorBTNotConnected: "retry",
  ErrorBTCommandFailed: "retry",
  ErrorBTConnectRequestFailed: "retry",
  ErrorBTConnect2RequestFailed: "retry",
};
const disconnectErrors: Reactions = {
  ...generalBTErrors,
  ErrorBTNotConnected: "success",
  ErrorBTDisconnectRequestFailed: "retry",
  ErrorBTDisconnect2RequestFailed: "retry",
};

/** Milliseconds between a request and the query of its result, and before a retry */
const wait = { result: 5000, retry: 3000 };
/** A step's `patience` lasts for ten answers of a busy radio, or three other failures. */
const limit = { linkRetries: 5, patience: 30, reconnects: 6 };

export const codeOf = (failure: unknown): string => (isFailure(failure) && failure.result) || "";

/** Whether the same request may succeed a little later */
export const isPassing = (failure: unknown): boolean => generalBTErrors[codeOf(failure)] === "retry";

/** An answer or a refusal, in one form. */
const outcome = <Output>(answer: Promise<{ output: Output }>): Promise<{ result: string; output?: Output }> =>
  answer.then(
    ({ output }) => ({ result: "OK", output }),
    (failure: unknown) => ({ result: codeOf(failure) }),
  );

/** The request for a result. A parent with `Bluetooth2` knows by itself which one is meant. */
export const resultQuery = ({ supportsBluetooth2 }: SetupContext, requestId: string | undefined) =>
  supportsBluetooth2 || requestId === undefined ? {} : { requestId };

/** Notes which of the services for joining the parent lists. Asks only when its device information is not cached. */
export async function readParentServices(context: SetupContext): Promise<void> {
  const { services = [] } = vrex.cache.deviceInfo ?? (await vrex.send("/core/GetDeviceInfo")).output;
  const lists = (service: string) => services.some((listed) => listed.includes(service));
  context.supportsSetup10 = lists("/nodes/setup/Setup10");
  context.supportsBluetooth2 = lists("/nodes/bluetooth/Bluetooth2");
  context.supportsPlyvo2 = lists("/nodes/plyvo/Plyvo2");
  context.supportsPlyvo3 = lists("/nodes/plyvo/Plyvo3");
}

export const hasParentRadio = (): boolean => vrex.isServiceSupported("/nodes/bluetooth/Bluetooth");

/** That radio knows nodes by their MAC addresses alone. An iPhone has to ask a node for it. */
export const isKnownToParent = ({ macAddress = "" }: SetupDevice): boolean =>
  /^(\w\w[:-]?){5}\w\w$/.test(macAddress);

/** Has the parent's radio connect to the context's `device`. Never rejects. */
export async function connect(context: SetupContext): Promise<boolean> {
  const { macAddress = "" } = context.device;
  const request = await outcome(vrex.send("/nodes/bluetooth/BTRequestConnect", { macAddress }));
  await sleep(wait.result);
  const query = resultQuery(context, request.output?.requestId);
  const { result, output } = await outcome(vrex.send("/nodes/bluetooth/BTGetConnectResult", query));
  if (output?.status === "Connected") return true;
  // When the parent has not taken the request, the result says nothing about the node.
  const isMissed = result !== "" && (!request.result || connectErrors[request.result] === "retry");
  if (!isMissed && output?.isRunning === false && !output.status) return false;
  const isWorthRetry = isMissed || result === "OK" || connectErrors[result] === "retry";
  return (await mayRetry(context, "btConnectRetries", isWorthRetry)) && connect(context);
}

/** Has the parent's radio drop its link. Never rejects. */
export async function disconnect(
  context: SetupContext,
  macAddress = context.device.macAddress ?? "",
): Promise<boolean> {
  const node = context.supportsBluetooth2 ? {} : { macAddress };
  const request = await outcome(vrex.send("/nodes/bluetooth/BTRequestDisconnect", node));
  await sleep(wait.result);
  const query = resultQuery(context, request.output?.requestId);
  const { result, output } = await outcome(vrex.send("/nodes/bluetooth/BTGetDisconnectResult", query));
  console.log("BTGetDisconnectResult:", result, output?.status);
  if (output?.status === "Disconnected" || disconnectErrors[result] === "success") return true;
  const isWorthRetry = disconnectErrors[result] === "retry";
  return (await mayRetry(context, "btDisconnectRetries", isWorthRetry)) && disconnect(context, macAddress);
}

/** Counts a retry and waits for it; when there is none, the count starts anew. */
async function mayRetry(
  context: SetupContext,
  counter: "btConnectRetries" | "btDisconnectRetries",
  isWorthRetry: boolean,
): Promise<boolean> {
  context[counter] = isWorthRetry && context[counter] < limit.linkRetries ? context[counter] + 1 : 0;
  if (context[counter] > 0) await sleep(wait.retry);
  return context[counter] > 0;
}

/** Judges a failed step: true when it is to be repeated, false when the node has been given up. */
export async function handleBluetoothError(context: SetupContext, failure: unknown): Promise<boolean> {
  const code = codeOf(failure);
  if (code === "ErrorBTNotConnected" && (await reconnect(context))) return true;
  // A phone that is off the Wi-Fi for a moment says nothing about the node. A timeout has outlasted that moment.
  const isOff = isFailure(failure) && failure.kind === "lost" && !code && failure.error !== "timeout";
  const isBusy = ["ErrorBTDataNotReady", "ErrorBTCentralAlreadyWorking"].includes(code);
  if ((isOff || isPassing(failure)) && context.retries < limit.patience) {
    context.retries += isBusy ? 3 : 10;
    // The phone is on its way back, or the parent's radio still at work.
    if (isOff || isBusy) await sleep(wait.retry);
    return true;
  }
  await giveUp(context);
  return false;
}

async function reconnect(context: SetupContext): Promise<boolean> {
  context.btReconnects = (context.btReconnects ?? 0) + 1;
  if (context.btReconnects > limit.reconnects) return false;
  // After a second loss the phone may have been carried away from the node. The parent goes on with it.
  if (context.btReconnects > 1 && hasParentRadio() && isKnownToParent(context.device))
    context.isEnabled = false;
  if (!context.isEnabled) return connect(context);
  await sleep(wait.retry);
  return true;
}

export async function giveUp(context: SetupContext): Promise<void> {
  const { macAddress } = context.device;
  Object.assign(context, { retries: 0, btReconnects: 0 });
  addChildToErroredChildren(context);
  await disconnect(context, macAddress);
}

export function markErrored({ device, erroredChildren }: SetupContext): void {
  if (!erroredChildren.some(({ macAddress }) => macAddress === device.macAddress))
    erroredChildren.push(device);
}

/** Also empties `device`, which tells the caller that the node has failed. */
export function addChildToErroredChildren(context: SetupContext): void {
  markErrored(context);
  context.device = {};
}

/** What the machines that use the parent's radio have in common. */
export const radioParts = {
  actions: {
    judgeFailure(
      context: SetupContext,
      failure: unknown,
      machine: { send(event: "RETRY" | "FINISH"): void },
    ) {
      void handleBluetoothError(context, failure).then((repeats) =>
        machine.send(repeats ? "RETRY" : "FINISH"),
      );
    },
  },
  guards: { hasDevice: ({ device }: SetupContext) => Boolean(device.macAddress) },
  requests: {
    readParentServices,
    disconnect: (context: SetupContext) => disconnect(context),
    /** Leaves `device` empty when the parent cannot connect. */
    async connect(context: SetupContext) {
      if (!(await connect(context))) addChildToErroredChildren(context);
    },
  },
};
