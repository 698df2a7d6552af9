/*
 * Supplies the actions, guards and requests for joining one node to the mesh. With `isEnabled` the
 * phone talks to the node over its own Bluetooth through `send`; otherwise the parent does it
 * through `vrex.send`, where a first call yields a request ID and a second fetches the result. The
 * steps pass values on in `context`: the device ID and PIN must be there before `startServer`, and
 * `setupAP` before the client starts. `watchStatus` then follows the join.
 */
import { vrex } from "../../../corvex-lib/corvex-vrex";
import type { Parts } from "../../../runtime/machine";
import { session } from "../../../runtime/store";
import { isFailure } from "../../../vrex-js/failure";
import { closeBluetoothConnection, send } from "../bluetoothSendMachine";
import { scanMachine } from "../scanMachine";
import type { SetupContext } from "../setup/context";
import { splunkMachineLogging } from "../splunkMachineLogging";
import { subMachineGenerator } from "../subMachineGenerator";
import { codeOf, disconnect, markErrored, radioParts } from "../vrexBluetoothHelper";
import { vrexScanMachine } from "../vrexScanMachine";
import type { Event } from "./table";
import { watchStatus } from "./watchStatus";

/** Starting server or client may take longer than other requests. */
const patiently = { maxRetries: 6, retryDelay: 3000 };
/**
 * `hasRetriedClientEnough` compares with `>=`, so counts 0 to 4 allow another try and 5 does not.
 */
const mostClientRetries = 5;

/**
 * Lives as long as the module, and `stopResuming` is its one writer, so once true it stays true
 * for later runs.
 */
let isInsideSetup = false;

/** From now on a `resumePoint` is one that an earlier child has left, not that of a saved setup. */
export function stopResuming(): void {
  isInsideSetup = true;
}

export const parts = {
  actions: {
    ...radioParts.actions,
    setCommType(context) {
      if (!context.isEnabled) context.commType = "parentToChild";
    },
    scanFromPhone: (context, _data, machine) => subMachineGenerator(scanMachine, machine, context),
    scanFromParent: (context, _data, machine) => subMachineGenerator(vrexScanMachine, machine, context),
    logNotFound: (context) => splunkMachineLogging.event(context, "SCAN: NOT FOUND"),
    /** A node that the user has declined must not look like one that has joined, or that waits to. */
    dropDevice(context) {
      // Must run before `device` is emptied below, since the filter reads its address.
      context.children = context.children.filter(
        ({ macAddress }) => macAddress !== context.device.macAddress,
      );
      // Counted afresh from the list, so a node that was never in it does not lower the number.
      context.childCount = context.children.length;
      context.device = {};
    },
    countClientRetry: (context) => void context.btStartClientRetries++,
    markJoined(context) {
      const { children, device } = context;
      for (const child of children) if (child.macAddress === device.macAddress) child.isSetup = true;
      splunkMachineLogging.event(context, "XConnect: SUCCESS");
    },
    markFailed(context, failure: unknown) {
      markErrored(context);
      // A timeout is logged as the bare word, any other failure whole.
      const cause = isFailure(failure) && failure.error === "timeout" ? failure.error : failure;
      splunkMachineLogging.event(context, "XConnect: FAILED", { error: JSON.stringify(cause) });
    },
    closeLink: () => void closeBluetoothConnection(),
    // With `isEnabled` the parent's radio holds no link of this run, so nothing is done.
    closeParentLink: (context) => void (context.isEnabled || disconnect(context)),
  },

  guards: {
    ...radioParts.guards,
    shouldResume: ({ resumePoint }) => resumePoint !== undefined && !isInsideSetup,
    hasRetriedClientEnough: ({ btStartClientRetries }) => btStartClientRetries >= mostClientRetries,
    /** A child has taken the mesh's password, or the parent has closed the record of its join. */
    isRefusedAsJoined: (_context, failure: unknown) =>
      ["_ErrorUnauthorized", "ErrorUnknownDevice"].includes(codeOf(failure)),
  },

  requests: {
    ...radioParts.requests,
    async getDeviceID({ device, isEnabled }) {
      const action = "/nodes/setup/GetDeviceID";
      const { macAddress = "" } = device;
      const { output } = await (isEnabled
        ? send(device, action)
        : vrex.send(action, { macAddress }, {}, { maxRetries: 1 }));
      device.deviceID = output.deviceID;
      // Kept in the session as well, where it can be read without this context.
      session.set("nthNodeUUID", output.deviceID);
    },
    async getSetupAP({ device }) {
      device.setupAP = (await vrex.send("/nodes/plyvo/GetSetupAP")).output.setupAP;
    },

    btPin: ({ device }) => send(device, "/nodes/plyvo/GetPlyvoPIN"),
    // Yields just an ID, which `getVrexPinResult` needs to fetch the PIN itself.
    async vrexPin(context) {
      context.pinRequestId = (await vrex.send("/nodes/plyvo/BTRequestGetPlyvoPIN")).output.requestId;
    },
    async getVrexPinResult({ device, pinRequestId: requestId }) {
      device.pin = (await vrex.send("/nodes/plyvo/BTGetPlyvoPINResult", { requestId })).output.pin;
    },
    // Without `supportsPlyvo3` the spread adds nothing and the PIN goes alone.
    startServer: ({ device: { pin = "", deviceID = "" }, supportsPlyvo3 }) =>
      vrex.send("/nodes/plyvo/StartPlyvoServer", { pin, ...(supportsPlyvo3 && { deviceID }) }, {}, patiently),

    btStartClient: ({ device }) =>
      send(device, "/nodes/plyvo/StartPlyvoClient", { payload: { setupAP: device.setupAP ?? "" } }),
    async vrexStartClient(context) {
      const { setupAP = "" } = context.device;
      const { output } = await vrex.send(
        "/nodes/plyvo/BTRequestStartPlyvoClient",
        { setupAP },
        {},
        patiently,
      );
      context.clientRequestId = output.requestId;
    },
    getVrexStartClientResult: ({ clientRequestId: requestId }) =>
      vrex.send("/nodes/plyvo/BTGetStartPlyvoClientResult", { requestId }),

    // Passes each status on through the machine's own emitter, which is how listeners outside
    // follow the join.
    watchStatus: (context, _data, { event }) =>
      watchStatus(context, (state, progress) => event.emit("childSetupStatus", state, progress)),
  },
} satisfies Parts<SetupContext, Event>;
