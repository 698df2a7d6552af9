/*
 * Holds the actions, guards and requests that the setup's internet check names in its table.
 * Requests ask the new node over Bluetooth or Wi-Fi and write what they learn into
 * `context.device`, where the guards read it to choose the next state. A request that fails stores
 * what the node last said before it throws, so the `failed` rows and the states after them can
 * still tell one fault from another. Actions change the same context in place or report the step
 * to the log.
 */
import { vrex } from "../../../corvex-lib/corvex-vrex";
import type { ActionPath, OutputOf, RequestOf } from "../../../corvex-lib/corvex-vrex/actions";
import type { PortId } from "../../../corvex-lib/corvex-vrex/actions/nodes/setup";
import { connectedPorts } from "../../../extensions/connectivity/nodes";
import { globalEvent } from "../../../runtime/globalEvent";
import type { Parts } from "../../../runtime/machine";
import { failureOf } from "../../../vrex-js/failure";
import { type BluetoothSettings, closeBluetoothConnection, send } from "../bluetoothSendMachine";
import { contactSupportMachine } from "../contactSupportMachine";
import { testCloudApi, testCloudOnline } from "../iceMachine/cloudTests";
import type { SetupDevice } from "../setup/context";
import { setupMachine } from "../setupMachine";
import { splunkMachineLogging } from "../splunkMachineLogging";
import { subMachineGenerator } from "../subMachineGenerator";
import type { InternetCheckContext as Context, InternetCheckEvent } from "./context";

/**
 * Adds the event to the shared interface, so that the name and the argument of the `emit` below
 * are checked by the compiler.
 */
declare module "../../../runtime/globalEvent" {
  interface GlobalEvents {
    /** The user goes on with setup although the new node has no internet. */
    withoutInternet: [true];
  }
}

/**
 * Ten repeats with 3 seconds between them make about half a minute. With 60 repeats the same delay
 * gives three minutes.
 */
const polling = { auth: "admin", maxRetries: 10, retryDelay: 3000 } as const;

/** Asks the new node, over Bluetooth or on its setup Wi-Fi. */
async function ask<Path extends ActionPath>(
  { device, isBluetoothSetup }: Context,
  action: Path,
  settings: BluetoothSettings<RequestOf<Path>> = {},
): Promise<OutputOf<Path>> {
  if (isBluetoothSetup) return (await send(device, action, settings)).output;
  // The payload travels as an argument of its own here, while the rest, such as `auth` and the
  // repeats, goes last. Bluetooth takes both in one object.
  const { payload = {}, ...repeats } = settings;
  // A poll needs the node's present state, not an answer kept from an earlier round.
  vrex.cache.clear(action);
  return (await vrex.send(action, payload as never, {}, repeats)).output as OutputOf<Path>;
}

/**
 * On Wi-Fi the library can tell by itself. Over Bluetooth the node is asked, and wants the full
 * name: "/nodes/setup/Setup5" becomes "/vrex/nodes/setup/Setup5".
 */
async function isSupported(context: Context, service: string): Promise<boolean> {
  if (!context.isBluetoothSetup) return vrex.isServiceSupported(service);
  const payload = { serviceName: `/vrex${service}` };
  return (await ask(context, "/core/IsServiceSupported", { auth: "admin", payload })).isServiceSupported;
}

/** When the repeats run out, the failure carries the node's last answer. */
const lastAnswer = (failure: unknown): SetupDevice => (failureOf(failure).output ?? {}) as SetupDevice;

/** Without a link the type means nothing: a router upstream with DHCP switched off would pass for PPPoE. */
const detectedType = ({ wanStatus, detectedWANType }: SetupDevice): string | undefined =>
  wanStatus === "Connected" || wanStatus === "Connecting" ? detectedWANType : undefined;

const report = (sendResult: string) => (context: Context) =>
  splunkMachineLogging.logInternetConnectionCheck(context, { sendResult });

/**
 * Both fields change together, so choosing plain PPPoE after VLAN also closes the VLAN field. With
 * undefined the earlier choice is forgotten.
 */
const choose = (wanSetting: SetupDevice["wanSetting"]) => (context: Context) => {
  context.device.wanSetting = wanSetting;
  context.pppoeHasVLAN = wanSetting === "PPPOEWithVLAN";
};

export const parts = {
  actions: {
    reportStart: report("START"),
    reportUnplugged: report("UNPLUGGED"),
    reportExtraCable: report("EXTRACABLE"),
    reportUnableToConnect: report("UNABLETOCONNECT"),
    reportCloudAvailable: report("CLOUD: PNG AVAILABLE"),
    reportCloudUnavailable: report("CLOUD: PNG UNAVAILABLE"),
    reportApiAvailable: report("CLOUD: CLOUD API AVAILABLE"),
    reportApiUnavailable: report("CLOUD: CLOUD API UNAVAILABLE"),
    reportNoCloudOnWifi: report("CLOUD UNAVAILABLE"),
    reportPhoneOffline: report("CLOUD: CHECK CONNECTION"),
    reportDone: report("DONE"),
    reportWithoutInternet: report("WITHOUTINTERNET"),
    reportPPPoE: report("PPPOE"),
    reportStatic: report("STATIC"),
    reportFinished: report("FINISHED"),
    reportError: report("ERROR"),

    setHasRestartedModem: (context) => {
      // Entering `modemRestart` raises 0 to 1, and from then on `unableToConnect` in the table
      // leads past the restart.
      context.restartModemRetries = (context.restartModemRetries ?? 0) + 1;
    },
    /** A failure shows in the next read of the line. */
    setWANPort: (context, [portId = 0]: PortId[]) => {
      // Set before the node answers, and kept if it refuses. Otherwise `needsWANPort` would pass
      // again after each failed read, and the check would circle between the ports and the line.
      context.device.hasSetWANPort = true;
      ask(context, "/nodes/setup/SetWANPort", { payload: { portId } }).catch(() => {});
    },
    resetIspSettings: choose(undefined),
    chooseStatic: choose("Static"),
    choosePPPoE: choose("PPPOE"),
    chooseVLAN: choose("PPPOEWithVLAN"),
    markStatic: ({ device }) => {
      // Marks the form as shown. `wanIsStaticAndNotConfigured` then lets the next check go on,
      // although the line is still detected as static.
      device.wanConfigured = "Static";
    },
    markPPPoE: ({ device }) => {
      device.wanConfigured = "PPPOE";
    },
    contactSupport: (context, _, machine) =>
      subMachineGenerator(contactSupportMachine, { send: () => machine.send("FINISHED") }, context),
    goOnWithoutInternet: () => {
      void closeBluetoothConnection();
      globalEvent.emit("withoutInternet", true);
    },
  },

  guards: {
    isStaticChosen: ({ device }) => device.wanSetting === "Static",
    // Matches "PPPOE" as well as "PPPOEWithVLAN". The comparison with true turns a missing choice
    // into false.
    isPPPoEChosen: ({ device }) => device.wanSetting?.includes("PPPOE") === true,
    wanIsPPPOE: ({ device }) => detectedType(device) === "PPPoE",
    wanIsStatic: ({ device }) => detectedType(device) === "Static",
    // The spellings differ on purpose of comparison: the node detects "PPPoE", while
    // `wanConfigured` holds "PPPOE".
    wanIsPPPOEAndNotConfigured: ({ device }) =>
      detectedType(device) === "PPPoE" && device.wanConfigured !== "PPPOE",
    wanIsStaticAndNotConfigured: ({ device }) =>
      detectedType(device) === "Static" && device.wanConfigured !== "Static",
    wanIsConnected: ({ device }) => ["Connected", "Connecting", "DHCP"].includes(String(device.wanStatus)),
    // Not the opposite of `wanIsConnected`: a missing or unknown status passes neither, and the
    // table then falls through to its last rows.
    wanIsNotConnected: ({ device }) => device.wanStatus === "Disconnected",
    hasWanAnswered: (_, failure) => lastAnswer(failure).wanStatus !== undefined,
    hasNoWanConnection: ({ device }) => device.connectionStatus === "NoWANConnection",
    hasNoPortConnected: ({ device }) => device.connectionStatus === "NoPortConnected",
    /** On mobile data, or with any answer of the cloud, it has internet: the cloud itself is down. */
    mayPhoneBeOffline: (_, failure) =>
      failureOf(failure).kind !== "refused" && !setupMachine.sandbox.connectivity.getConnection().data,
    hasNoCable: (_, ports: number[]) => ports.length === 0,
    hasExtraCable: (_, ports: number[]) => ports.length > 1,
    /** On such a line the node cannot find the modem's port by itself. */
    needsWANPort: ({ device: { wanSetting, hasSetWANPort } }) =>
      (wanSetting === "Static" || wanSetting === "PPPOEWithVLAN") && !hasSetWANPort,
  },

  requests: {
    readWanStatus: async (context) => {
      const { device, isRestartingModem } = context;
      // A starting modem looks like a missing cable for up to three minutes.
      const maxRetries = isRestartingModem ? 60 : polling.maxRetries;
      // "Disconnected" counts as a failure and is asked again, so the request gives up on it only
      // after the last repeat.
      const settings = { ...polling, maxRetries, rejectResponse: { wanStatus: "Disconnected" } };
      // What an earlier check has found no longer holds.
      device.connectionStatus = undefined;
      try {
        Object.assign(device, await ask(context, "/nodes/setup/GetWANDetectionStatus", settings));
      } catch (failure) {
        // If no answer came at all, the status of the last read stays.
        device.wanStatus = lastAnswer(failure).wanStatus ?? device.wanStatus;
        throw failure;
      }
    },
    readInternetStatus: async (context) => {
      const { device, internetConnectionRetries: maxRetries = polling.maxRetries } = context;
      const settings = {
        ...polling,
        maxRetries,
        requiredResponse: { connectionStatus: "InternetConnected" },
      };
      try {
        Object.assign(device, await ask(context, "/nodes/setup/GetInternetConnectionStatus", settings));
      } catch (failure) {
        // Without an answer this becomes undefined, so neither `hasNoWanConnection` nor
        // `hasNoPortConnected` passes.
        device.connectionStatus = lastAnswer(failure).connectionStatus;
        // A refused login and a cable that was moved meanwhile differ only in the line.
        if (device.connectionStatus === "NoWANConnection")
          Object.assign(device, await ask(context, "/nodes/setup/GetWANDetectionStatus", { auth: "admin" }));
        // Should the extra read fail, its own failure is thrown instead. The table has a single
        // `failed` row here, so the way on is the same.
        throw failure;
      }
    },
    askSetup5: async (context) => {
      // The table goes on whether the answer is yes or no. Only a request that fails leads to
      // `error`.
      context.isSetup5Supported = await isSupported(context, "/nodes/setup/Setup5");
    },
    askSelectableWAN: async (context) => {
      context.isSelectableWANSupported = await isSupported(context, "/nodes/setup/SelectableWAN");
    },
    // The list of ports is the result itself. The guards for cables and `setWANPort` receive it as
    // their second argument.
    readPorts: async (context) =>
      connectedPorts(await ask(context, "/nodes/setup/GetPortConnectionStatus", { auth: "admin" })),
    testCloudOnline,
    testCloudApi,
  },
} satisfies Parts<Context, InternetCheckEvent>;
