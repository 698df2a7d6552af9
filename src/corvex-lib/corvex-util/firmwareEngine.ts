import { messageOf } from "../../runtime/failures";
import { sleep } from "../../runtime/sleep";
import { Failure, failureOf } from "../../vrex-js/failure";
import { vrex } from "../corvex-vrex";
import type { DeviceEntry } from "../corvex-vrex/actions/devicelist";
import type { AvailableUpdate, UpdateCheck, UpdatePhase } from "../corvex-vrex/actions/firmwareupdate";
import type { Answer, RequestOptions } from "../corvex-vrex/contract";
import { deviceManager } from "../device-manager";
import { beginOperation, endOperation, failOperation, getOpInProgress, logOperation } from "./firmwareUpdate";

type Node = Pick<DeviceEntry, "deviceID" | "unit">;
export type ProgressListener = (percent: number, phase: UpdatePhase) => void;

const pollInterval = 2000;
/** A pause and a poll take no longer than this while the app is awake. */
const longestRound = 20_000;
const longestSilence = 5 * 60_000;
/** The same until the router has shown that it got the start at all */
const longestUnheard = 60_000;
const longestRun = 30 * 60_000;
/** How long the router may say "Idle" before it begins, and afterwards until its child nodes are back */
const longestIdle = { beforeStart: 60_000, afterStart: 6 * 60_000 };

/** A poll is its own retry, and its time limits hold also while the client is paused. */
const poll: RequestOptions = { noCaching: true, noRetries: true, disablePause: true, timeout: 5000 };

/** The last check's answer: the versions that an update must reach */
let offered: UpdateCheck = {};
/** What each device ran then, by its id */
let versionsThen = new Map<string | undefined, string | undefined>();

export const hasUpdate = ({ availableUpdate, firmwareUpdateStatus }: UpdateCheck): boolean =>
  Boolean(availableUpdate || firmwareUpdateStatus?.some((node) => node.availableUpdate));

/**
 * Whether a node has its update. The maker may have replaced the offered version by a later one since; a later one
 * that the node ran before is no update.
 */
export function isInstalled({ firmwareVersion }: AvailableUpdate, node: Node | undefined): boolean {
  const running = node?.unit.firmwareVersion ?? "";
  if (running === firmwareVersion) return true;
  const isLater = running.localeCompare(firmwareVersion, "en", { numeric: true }) > 0;
  return isLater && running !== versionsThen.get(node?.deviceID);
}

/** Asks the router which firmware the maker offers for it and its nodes. */
export function check(): Promise<Answer<UpdateCheck>> {
  return operation("check", async () => {
    const answer = await vrex.send("/firmwareupdate/GetAvailableUpdate", {}, { disablePause: true });
    // The list may be old: an iPhone starts with the one that its host has kept.
    if (hasUpdate(answer.output)) await getNodesFirmwareVersions().catch(() => {});
    // A node that is off can't install it. Later none is left out: a node that installs is off for a while, too.
    const firmwareUpdateStatus = answer.output.firmwareUpdateStatus?.filter(
      ({ deviceUUID }) => deviceManager.getDeviceByID(deviceUUID)?.isOnline !== false,
    );
    offered = { ...answer.output, ...(firmwareUpdateStatus && { firmwareUpdateStatus }) };
    versionsThen = new Map(
      deviceManager.devices.map(({ deviceID, data }) => [deviceID, data.unit.firmwareVersion]),
    );
    logOperation(`offered: ${JSON.stringify(offered)}`);
    return { ...answer, output: offered };
  });
}

/**
 * Installs what the last check offered, and resolves once every node runs it. The failure's `error` is
 * "UpdateOrCheckInProgress", "ConnectivityFailure" (the router fell silent: the outcome is open), or another name.
 */
export function update(progress: ProgressListener): Promise<void> {
  return operation("update", async () => {
    await follow(progress, await start());
  });
}

/** Reads the device list past the cache, so that its nodes carry the versions that they run now. */
export async function getNodesFirmwareVersions(): Promise<void> {
  await deviceManager.getDevices(true);
}

/** Whether every node that was offered an update runs it. Rejects while the router cannot be reached. */
async function areAllNodesUpdatedAndMatching(): Promise<boolean> {
  const { devices } = (await vrex.send("/devicelist/GetDevices", {}, poll)).output;
  const nodeOf = (id: string) => devices.find(({ deviceID }) => deviceID === id);
  const due = (offered.firmwareUpdateStatus ?? []).flatMap(({ deviceUUID, availableUpdate }) =>
    availableUpdate ? [isInstalled(availableUpdate, nodeOf(deviceUUID))] : [],
  );
  return due.length > 0 && due.every(Boolean);
}

/** The same for a single router. */
async function isRouterUpdatedAndMatching(): Promise<boolean> {
  const { firmwareVersion } = (await vrex.send("/core/GetDeviceInfo", {}, poll)).output;
  const { availableUpdate } = offered;
  const deviceID = deviceManager.getCurrentAuthorityDevice()?.deviceID ?? "";
  return availableUpdate ? isInstalled(availableUpdate, { deviceID, unit: { firmwareVersion } }) : false;
}

export const isUpdated = (): Promise<boolean> =>
  offered.firmwareUpdateStatus ? areAllNodesUpdatedAndMatching() : isRouterUpdatedAndMatching();

/** Keeps the record that reports print. Checks may overlap each other, since they share one request. */
async function operation<Result>(name: "check" | "update", work: () => Promise<Result>): Promise<Result> {
  const running = getOpInProgress();
  if (running === "update" || (running && name === "update"))
    throw new Failure("refused", { error: "UpdateOrCheckInProgress" });
  beginOperation(name);
  try {
    return await work();
  } catch (error) {
    logOperation(`failed: ${messageOf(error)}`);
    failOperation();
    throw error;
  } finally {
    endOperation();
  }
}

/** Resolves with the failure when there was no answer: the update may have begun all the same. */
async function start(): Promise<Failure | undefined> {
  try {
    await vrex.send("/firmwareupdate/StartUpdate", {}, { disablePause: true });
    return undefined;
  } catch (error) {
    const failure = failureOf(error);
    // Started before the app was closed, or by another phone: the same update to follow.
    if (failure.result === "ErrorUpdateInProgress") return undefined;
    if (failure.kind !== "lost") throw error;
    logOperation("no answer to the start: the progress will tell");
    return failure;
  }
}

async function follow(progress: ProgressListener, unanswered: Failure | undefined): Promise<void> {
  /** Milliseconds since the start, without the time that the app has spent suspended */
  let now = 0;
  let answeredAt = 0;
  let idleSince: number | undefined;
  let lastPhase: UpdatePhase | undefined;

  do {
    const before = Date.now();
    await sleep(pollInterval);
    const status = await readStatus().catch(() => undefined);
    now += Math.min(Date.now() - before, longestRound);
    if (!status) {
      if (unanswered && !lastPhase && now - answeredAt >= longestUnheard) throw unanswered;
      if (now - answeredAt >= longestSilence) throw new Failure("lost", { error: "ConnectivityFailure" });
      idleSince = undefined;
      continue;
    }
    answeredAt = now;
    const { phase, percent = 0, isDone } = status;
    if (isDone) return;
    if (phase === "Failed") throw new Failure("refused", { error: "UpdateFailed" });
    if (phase === "Idle") {
      idleSince ??= now;
      const limit = lastPhase ? longestIdle.afterStart : longestIdle.beforeStart;
      if (now - idleSince >= limit) throw new Failure("refused", { error: "NotUpdated" });
      continue;
    }
    if (phase !== lastPhase) logOperation(`${phase} at ${percent}%`);
    idleSince = undefined;
    lastPhase = phase;
    progress(percent, phase);
  } while (now < longestRun);
  throw new Failure("lost", { error: "UpdateTimeout" });
}

async function readStatus() {
  const { output } = await vrex.send("/firmwareupdate/GetUpdateProgress", {}, poll);
  return { ...output, isDone: output.phase === "Idle" && (await isUpdated()) };
}
