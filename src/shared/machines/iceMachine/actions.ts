/*
 * Carries out the side effects of the connection check: notes on the live context, events for the
 * rest of the app, and the start and stop of the device list's polling. Some actions also send the
 * machine its next event, so the way on is settled here: `decideIfOffline` sends whatever `decide`
 * returns. The actions of one `createActions` call share a recheck and a note of whether polling
 * was stopped.
 */
import { type Answer, type Failure, vrex } from "../../../corvex-lib/corvex-vrex";
import { findGroup } from "../../../extensions/models/registry";
import type { Part } from "../../../runtime/machine";
import type { Sandbox } from "../../../runtime/sandbox";
import { setupMachine } from "../setupMachine";
import type { Device, IceMachineContext, IceMachineEvent } from "./context";
import { decide, isFoundOnline } from "./decision";
import { flags } from "./flags";
import { guards } from "./guards";
import { Recheck } from "./recheck";

type Action = Part<IceMachineContext, IceMachineEvent, void>;

interface DeviceList {
  init(): Promise<void>;
  startPolling(): void;
  stopPolling(): void;
}
/** Comes with the sign-in. */
const devicelist = () => findGroup("devicelist") as DeviceList | undefined;

const retries = 2;
const offlineNotice = 5000;

/**
 * The fields are deleted because a missing `wanStatus` means that no check knows yet, whereas
 * "NotConnected" is a finding.
 */
function forgetLine({ device }: IceMachineContext): void {
  delete device.wanStatus;
  delete device.connectionStatus;
}

export function createActions({ globalEvent, connectivity, productConfig }: Sandbox) {
  const recheck = new Recheck();
  // Tells `startPolling` that the list must be initialised again before it polls.
  let hasStoppedPolling = false;
  const stopPolling = () => {
    hasStoppedPolling = true;
    devicelist()?.stopPolling();
  };

  return {
    planRecheck: (context, _, machine) => recheck.plan(context, () => machine.send("START")),
    dropRecheck: () => recheck.drop(),
    startIfQueued: (context, _, machine) => {
      if (context.isStartQueued) machine.send("START");
      context.isStartQueued = false;
    },
    noteStart: (context) => {
      context.checkedAt = Date.now();
      flags.hasPollFailed = false;
      forgetLine(context);
    },
    forgetLine,

    // The phone and the router
    countTry: (context) => {
      context.checkConnectionTries += 1;
    },
    forgetNoData: (context) => {
      context.fromNoData = false;
    },
    logDeviceInfoError: (_, failure: Failure) => console.log("DEVICE INFO ERROR:", JSON.stringify(failure)),
    setWanStatus: ({ device }, { output }: Answer<Device>, machine) => {
      // Merged before ROUTE goes out, so what follows sees the new answer. Fields that the answer
      // lacks keep their last values.
      Object.assign(device, output);
      machine.send("ROUTE");
    },
    setWanStatusOffline: ({ device }) => {
      device.wanStatus = "NotConnected";
    },
    /** The last answer counts also when it was not the one hoped for. */
    setInternetConnectionStatus: ({ device }, answer?: { output?: unknown }) => {
      // Without an answer or an output the status becomes undefined, so an older one does not
      // linger.
      device.connectionStatus = (answer?.output as Device | undefined)?.connectionStatus;
    },

    // What follows from a check
    decideIfOffline: (context, _, machine) => {
      const decision = decide(context);
      globalEvent.emit("connectivity:offline");
      // ONLINE alone does not prove that the line is back, since a user who goes on without
      // internet gets it too. `hasSeenOffline` falls only when `isFoundOnline` agrees.
      if (decision !== "ONLINE") stopPolling();
      else if (isFoundOnline(context)) context.hasSeenOffline = false;
      machine.send(decision);
    },
    stopPolling: () => {
      globalEvent.emit("connectivity:offline");
      stopPolling();
    },
    updateRetries: (context) => {
      context.offlineRetryCount += 1;
      // With `retries` at 2, the counts 1 and 2 leave the flag up, and the third takes it down.
      if (context.offlineRetryCount > retries) context.shouldRetryOffline = false;
    },
    setProductConfig: ({ device: { modelNumber, hardwareVersion } }) => {
      if (modelNumber) productConfig.init(modelNumber, hardwareVersion);
    },
    leaveOtherNetwork: (context) => {
      if (!context.otherNetwork) return;
      // The signed-in router's record is taken back before `otherNetwork`, which holds it, is
      // dropped.
      context.device = context.otherNetwork.ownDevice;
      context.otherNetwork = undefined;
      // Gives the product configuration back to the signed-in router.
      connectivity.getCachedDeviceInfo();
    },
    startPolling: (context) => {
      if (!context.hasSeenOffline) globalEvent.emit("connectivity:online", {}, connectivity.lastGood);
      const list = devicelist();
      const isWelcome = !(flags.isEditing || flags.isInterrupted) && guards.isLoggedIn(context);
      if (!list || !isWelcome || !vrex.cache.deviceInfo) return;
      // The router may be gone again. Its models tell the user themselves.
      if (hasStoppedPolling) list.init().catch(() => {});
      hasStoppedPolling = false;
      list.startPolling();
    },

    // What the user chose
    setHasSeenOffline: (context, _, machine) => {
      context.hasSeenOffline = true;
      // DONE goes out at once, and this event follows five seconds later.
      setTimeout(() => globalEvent.emit("connectivity:offline"), offlineNotice);
      machine.send("DONE");
    },
    /** The setup takes over the screens. In the end it offers to remove the network whose router is replaced. */
    upgradeRouter: ({ otherNetwork }, _, machine) => {
      const nid = otherNetwork?.networkId;
      // `nid` is passed only when the screens are about another network; otherwise the key is
      // absent.
      setupMachine.begin("START", { fromDashboard: false, upgradeNetwork: true, ...(nid && { nid }) });
      machine.send("BACK");
    },
  } satisfies Record<string, Action>;
}
