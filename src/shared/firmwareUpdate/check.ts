import { check, getNodesFirmwareVersions, isInstalled } from "../../corvex-lib/corvex-util/firmwareEngine";
import { getLatestCombinedLogs } from "../../corvex-lib/corvex-util/firmwareUpdate";
import { connectivityMonitor } from "../../corvex-lib/corvex-util/monitors";
import { baseModel } from "../../corvex-lib/corvex-util/nodes";
import type { AvailableUpdate, UpdateCheck } from "../../corvex-lib/corvex-vrex/actions/firmwareupdate";
import type { Answer } from "../../corvex-lib/corvex-vrex/contract";
import { type Device, deviceManager } from "../../corvex-lib/device-manager";
import { deviceCollection } from "../../extensions/models/devicelist/deviceCollection";
import {
  firmwareUpdateCheck,
  GetFirmwareUpdateSettingsModel,
} from "../../extensions/models/firmwareUpdateModel";
import { currentRouter } from "../../extensions/models/requests";
import { globalEvent } from "../../runtime/globalEvent";
import type { Sandbox } from "../../runtime/sandbox";
import { sleep } from "../../runtime/sleep";
import { session } from "../../runtime/store";
import { type Failure, failureOf, isFailure } from "../../vrex-js/failure";
import { isBusy, log, state } from "./state";

type CheckResult = Answer<UpdateCheck> | Failure;

declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    firmwareAvailable: [];
    /** Nothing is on offer, or the check has failed twice. */
    firmwareUnavailable: [result: CheckResult];
    /** The check could not start: the router is offline. */
    firmwareCheckFail: [];
  }
}

declare module "../../runtime/sandbox" {
  interface Sandbox {
    /** What a setup has learnt before its last screen */
    preCheckFwUpdateAvailable?: "firmwareAvailable" | "firmwareUnavailable" | undefined;
  }
}

const retryDelay = 5000;
/** `fwCheck` grants one retry; a check after a failed update may use it up. */
let retryCount = 0;

export const isFirmwareCheckInProgress = (): boolean => state.fwCheckInProgress;

/** Looks for an update, and publishes the result through the herald and the global events above. */
export async function fwCheck({ connectivity }: Sandbox): Promise<void> {
  retryCount = 1;
  if (isBusy()) return;
  state.fwCheckInProgress = true;
  const hasSettings =
    connectivity.isSetup ||
    (await GetFirmwareUpdateSettingsModel.fetch({ isQuiet: true }).then(Boolean, () => false));
  if (hasSettings) connectivity.startConnectivityListener();
  if (hasSettings && (await connectivityMonitor.testRouterOnline())) return checkAndPublish();
  state.fwCheckInProgress = false;
  globalEvent.emit("firmwareCheckFail");
}

export async function checkAndPublish(): Promise<void> {
  const router = currentRouter();
  const result = await checkFwAvailable();
  globalEvent.emit("dismissherald");
  state.fwCheckInProgress = false;
  // An offer that comes after a change of home is for the other router.
  setOffer(isFailure(result) || router !== currentRouter() ? undefined : result.output);
  if (firmwareUpdateCheck.hasUpdate) {
    deviceCollection.on("collectionSync", dropInstalled);
    globalEvent.emit("heralds:fwUpdate");
    globalEvent.emit("firmwareAvailable");
  } else globalEvent.emit("firmwareUnavailable", result);
}

/** What the router has found; nothing when it could not look. */
export function setOffer(found?: UpdateCheck): void {
  firmwareUpdateCheck.set({ availableUpdate: false, firmwareUpdateStatus: found ? [] : false, ...found });
}

/** A router also updates itself, mostly at night. What its nodes run by then is on offer no longer. */
function dropInstalled(): void {
  if (!firmwareUpdateCheck.hasUpdate) return;
  const { availableUpdate, firmwareUpdateStatus } = firmwareUpdateCheck.attributes;
  const isOpen = (offer: AvailableUpdate | false | "" | null | undefined, node: Device | undefined) =>
    Boolean(offer && !isInstalled(offer, node?.data));
  firmwareUpdateCheck.set({
    availableUpdate: isOpen(availableUpdate, deviceManager.getCurrentAuthorityDevice()) && availableUpdate,
    firmwareUpdateStatus: (firmwareUpdateStatus || []).filter((node) =>
      isOpen(node.availableUpdate, deviceManager.getDeviceByID(node.deviceUUID)),
    ),
  });
  if (!firmwareUpdateCheck.hasUpdate) globalEvent.emit("closeHeralds:fwUpdate");
}

async function checkFwAvailable(): Promise<CheckResult> {
  try {
    return await check();
  } catch (error) {
    if (--retryCount !== 0) {
      log("error", "Current FW Check log:", getLatestCombinedLogs());
      return failureOf(error);
    }
    log("warn", "Initial FW Check failed, retrying once");
    return sleep(retryDelay).then(checkFwAvailable);
  }
}

/** At the end of a setup: whether the nodes differ so that a check is needed. If so, one starts after the answer. */
export async function willCheckFirmwareUpdate(sandbox: Sandbox): Promise<boolean> {
  if (sandbox.preCheckFwUpdateAvailable === "firmwareAvailable") return false;
  try {
    if (deviceManager.nodes.getAll().length === 0) await getNodesFirmwareVersions();
  } catch {
    return false;
  }
  await listLastChild();
  const isNeeded = doNodesDiffer();
  if (isNeeded) setTimeout(() => void fwCheck(sandbox));
  return isNeeded;
}

/** The nodes are of several base models, or run several versions. */
export function doNodesDiffer(): boolean {
  const nodes = deviceManager.nodes.getAll();
  const models = nodes.map(({ model }) => baseModel(model.modelNumber) ?? model.modelNumber);
  const versions = nodes.map(({ data }) => data.unit.firmwareVersion);
  return new Set(models).size > 1 || new Set(versions).size > 1;
}

/** Some parents list a child as a node only once it has a location. */
async function listLastChild(): Promise<void> {
  const id = session.get("nthNodeUUID");
  if (!id || deviceManager.nodes.getAll().some(({ deviceID }) => deviceID === id)) return;
  const device = deviceManager.getDeviceByID(id);
  if (!device) return log("error", "The child node is not in the device list:", id);
  log("warn", "The child node is not listed as a node:", id);
  await device
    .setUserDefinedLocation("temp location")
    .catch((error) => log("error", "The child node's location was not set:", error));
}
