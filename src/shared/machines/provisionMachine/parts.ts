import { vrex } from "../../../corvex-lib/corvex-vrex";
import { inTime } from "../../../runtime/inTime";
import type { Parts } from "../../../runtime/machine";
import { isFailure } from "../../../vrex-js/failure";
import { send as sendOverBluetooth } from "../bluetoothSendMachine";
import { readAccountNetworks } from "../setup/accountNetworks";
import type { SetupDevice } from "../setup/context";
import { setupMachine } from "../setupMachine";
import { splunkMachineLogging } from "../splunkMachineLogging";
import { createProvision, provisionStatus, readProvision } from "./provisions";

export interface ProvisionContext {
  /** The node that is linked */
  device: SetupDevice;
  /** It is reached on the phone's Wi-Fi, else over Bluetooth. */
  isWifiSetup?: boolean;
  retries: number;
  provisionRetries: number;
  /** Milliseconds that the polls and their pauses have taken */
  polledFor: number;
  error?: unknown;
}

export type ProvisionEvent = "START" | "CHECK";

/** Milliseconds of polling: some nodes need most of a minute. */
const linkTime = 60_000;
/** What a poll counts for at most: a slow connection makes them long, a locked phone longer still. */
const mostCounted = 4000;
/** Milliseconds after which a poll counts as lost */
const longestPoll = 10_000;
export const pollPause = 2000;
const mostRouterRetries = 8;
const startProvisioning = "/nodes/setup/StartCloudProvisioning";

const hasStatus = (status: number) => (context: ProvisionContext) =>
  context.device.provision?.status === status;
const report = (sendResult: string) => (context: ProvisionContext) =>
  splunkMachineLogging.logProvision(context, { sendResult });
const reportError = (sendResult: string) => (context: ProvisionContext, error: unknown) =>
  splunkMachineLogging.logProvision(context, { sendResult, error: isFailure(error) ? error.toJSON() : "" });

export const parts = {
  actions: {
    logStart: report("START"),
    logFinished: report("FINISHED"),
    logError: reportError("ERROR"),
    logCloudError: (context, error: unknown) => {
      const { serialNumber, provisionId } = context.device;
      setupMachine.sandbox.mintReport.logEvent("NS: CP - cloud call failure", {
        error,
        serialNumber,
        provisionId,
      });
      reportError("CLOUDERROR")(context, error);
    },
    countPoll: (context) => {
      context.provisionRetries += 1;
    },
    countRetry: (context) => {
      context.retries += 1;
    },
    announceSuccess: (_context, _data, { event }) => event.emit("success"),
  },

  guards: {
    /** The node got an earlier request whose answer was lost. */
    isAlreadyRunning: (_, error: unknown) =>
      isFailure(error) && error.result === "ErrorCloudProvisionAlreadyRunning",
    isTimedOut: ({ polledFor }) => polledFor > linkTime,
    isInvalid: (context) => !context.device.provision || hasStatus(provisionStatus.invalid)(context),
    isComplete: hasStatus(provisionStatus.complete),
    isExpired: hasStatus(provisionStatus.expired),
    hasNoNetworks: ({ device }) => !device.networkID,
    canRetry: ({ retries }) => retries < mostRouterRetries,
  },

  requests: {
    /** A slow node refuses another id while it is at work on the first. */
    getProvisionId: async ({ device }) => {
      if (device.provision?.status === provisionStatus.pending) return;
      device.provision = undefined;
      device.provisionId = await createProvision(device.serialNumber);
    },

    sendProvisionId: ({ device, isWifiSetup }) => {
      const payload = { provisionId: device.provisionId ?? "" };
      const settings = { auth: "admin", maxRetries: 5, retryDelay: 2000 } as const;
      return isWifiSetup
        ? vrex.send(startProvisioning, payload, {}, settings)
        : sendOverBluetooth(device, startProvisioning, { ...settings, payload });
    },

    readProvision: async (context) => {
      const { device } = context;
      const start = Date.now();
      try {
        device.provision = await inTime(readProvision(device.provisionId), longestPoll);
      } finally {
        context.polledFor += Math.min(Date.now() - start, mostCounted) + pollPause;
      }
    },

    getNetwork: async ({ device }) => {
      device.networkID = undefined;
      const networks = await readAccountNetworks();
      device.networkID = networks.findLast(
        ({ routerSerialNumber }) => routerSerialNumber === device.serialNumber,
      )?.networkId;
    },

    /** Without the admin password the requests go through the cloud. */
    setCredentials: async ({ device: { networkID = "", serialNumber } }) => {
      const { connectivity } = setupMachine.sandbox;
      void connectivity.setCredentials({ networkId: networkID, serialNumber });
      connectivity.setOwnedNetworkId(networkID);
      connectivity.deleteCredential("adminPassword");
      connectivity.clearCache();
      await connectivity.refreshIP().catch(() => {});
    },

    reachRouter: async () => {
      const options = { noCaching: true, noRetries: true };
      await vrex.send("/core/IsAdminPasswordDefault", {}, options);
      setupMachine.sandbox.connectivity.setVrexCache(await vrex.send("/core/GetDeviceInfo", {}, options));
    },
  },
} satisfies Parts<ProvisionContext, ProvisionEvent>;
