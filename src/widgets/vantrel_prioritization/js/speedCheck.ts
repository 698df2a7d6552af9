import { devPriSpeedTestModel as record } from "../../../extensions/models/account/speedTest";
import { holdPolling } from "../../../extensions/models/devicelist/polling";
import { qosSettingsModel } from "../../../extensions/models/qos";
import { currentRouter } from "../../../extensions/models/requests";
import { runSave, type SaveResult } from "../../../extensions/saving/runSave";
import { Emitter } from "../../../runtime/emitter";
import { messageOf } from "../../../runtime/failures";
import { globalEvent } from "../../../runtime/globalEvent";
import { sleep } from "../../../runtime/sleep";
import { local } from "../../../runtime/store";
import { minutesElapsed, speedText } from "../../../shared/sharedFunctions/values";
import {
  getSpeedTestResults,
  speedsOf,
  startSpeedTest,
  stopSpeedTest,
} from "../../../shared/sharedSpeedTest";
import { failureOf } from "../../../vrex-js/failure";
import { catchUp, inTurn, type QosDraft, saveByDevice } from "./save";

// The speed check that gives the router the bandwidth to divide. It outlives the screens, which follow its record.

/** The router stores its result a little after the last step. */
const resultDelay = 5000;
const manualStartDelay = 5000;
const freshMinutes = 30;

export const speedCheckEvents = new Emitter<{ saveFailed: [message: string] }>();

/** The router on which this phone has begun a check without seeing its end, also in an earlier run of the app */
const begunOn = "devPriSpeedCheck";

/** The router that the record is about */
let recordedRouter = "";

/** The download speed that the router works with, in Mbps, if it has one */
export function storedSpeed(): string | undefined {
  const { upstreamBandwidthbps, downstreamBandwidthbps } = qosSettingsModel.attributes;
  return upstreamBandwidthbps && downstreamBandwidthbps
    ? speedText(downstreamBandwidthbps / 1000, "mb")
    : undefined;
}

/** Finds out how old the router's last good result is. One that priority doesn't work with is no help. */
export async function readLatestResult(): Promise<void> {
  if (recordedRouter !== currentRouter()) record.set({ speedTimestamp: "", error: false, errorCode: "" });
  recordedRouter = currentRouter();
  try {
    const [latest] = await getSpeedTestResults();
    const { exitCode, downloadBandwidth = 0 } = latest?.speedTestResult ?? {};
    const isUsed = downloadBandwidth * 1000 === qosSettingsModel.get("downstreamBandwidthbps");
    record.set("speedTimestamp", (exitCode === "Success" && isUsed && latest?.timestamp) || "");
  } catch (error) {
    console.warn("The last speed check could not be read:", messageOf(error));
  }
}

/**
 * Prioritization was switched on: measures, unless a recent result will do or a check is running. `isResumed`: the
 * router may still be at the check that this phone began before.
 */
export function runSpeedTest({ isResumed = false } = {}): void {
  clearError();
  const isFresh = storedSpeed() !== undefined && minutesElapsed(record.get("speedTimestamp")) <= freshMinutes;
  if (isFresh || record.get("running")) return;
  local.set(begunOn, currentRouter());
  void whileRunning(false, async (qos, isSameRouter) => {
    try {
      const isMeasured = await measure(qos, isResumed);
      if (!isSameRouter()) return;
      local.remove(begunOn);
      if (isMeasured) report(await saveByDevice(qos, { spinner: false }));
    } catch (error) {
      if (!isSameRouter()) return;
      record.set({ error: true, errorCode: codeOf(error) });
      await turnOff(isSameRouter);
      if (record.get("error")) globalEvent.emit("heralds:devPriError");
    }
  });
}

/** Measures again if the app was closed or signed out during the check, and priority is still without a speed. */
export function resumeSpeedTest(): void {
  const { running, error } = record.attributes;
  if (running || error || !qosSettingsModel.isKnown || local.get(begunOn) !== currentRouter()) return;
  local.remove(begunOn);
  if (qosSettingsModel.get("isQoSEnabled") && storedSpeed() === undefined) runSpeedTest({ isResumed: true });
}

function clearError(): void {
  record.set({ error: false, errorCode: "" });
  globalEvent.emit("heralds:clear");
}

/** Without a speed there is nothing to divide. What ended the check may also keep this from the router for a while. */
async function turnOff(isSameRouter: () => boolean, speed = storedSpeed()): Promise<void> {
  const qos = qosSettingsModel.draft();
  const result = await saveByDevice(qos, { spinner: false }, () => {
    // Another phone may have measured it meanwhile.
    if (storedSpeed() === speed) qos.set("isQoSEnabled", false);
  });
  report(result);
  if (result.outcome === "saved") {
    local.remove(begunOn);
    // It has stayed on, and works.
    if (qosSettingsModel.get("isQoSEnabled")) clearError();
    return;
  }
  const stop = globalEvent.on("connectivity:online", () => {
    stop();
    // Switching it on again begins another check, and clears the error.
    if (isSameRouter() && record.get("error")) void turnOff(isSameRouter, speed);
  });
}

/** A check on demand. A failure changes nothing on the router, and gives its code. */
export function runManualTest(): Promise<string | undefined> {
  return whileRunning(true, async (qos, isSameRouter) => {
    try {
      await sleep(manualStartDelay);
      if (isSameRouter()) await measure(qos);
    } catch (error) {
      return isSameRouter() ? codeOf(error) : undefined;
    }
    const write = {
      save: () => inTurn(() => catchUp(qos).then(() => qos.save(null, { isQuiet: true }))),
      readBack: () => qos.readBack(),
    };
    if (isSameRouter()) report(await runSave(write, { spinner: false }));
    return undefined;
  });
}

/** If the router does not take the request, the check goes on. */
export function stopTest(): void {
  record.set("userActionDisabled", true);
  stopSpeedTest().catch((error: unknown) => {
    console.warn("The speed check could not be stopped:", messageOf(error));
    record.set("userActionDisabled", false);
  });
}

async function whileRunning<T>(
  isManual: boolean,
  work: (qos: QosDraft, isSameRouter: () => boolean) => Promise<T>,
): Promise<T> {
  const router = currentRouter();
  const releasePolling = holdPolling();
  record.set({ running: true, isManual, userActionDisabled: true });
  try {
    return await work(qosSettingsModel.draft(), () => router === currentRouter());
  } finally {
    record.set({ running: false, isManual: false, userActionDisabled: false });
    releasePolling();
  }
}

/** Puts the measured speeds into the draft. False when the check was stopped. */
async function measure(qos: QosDraft, isResumed = false): Promise<boolean> {
  let hasReported = false;
  const { stopped } = await startSpeedTest(() => {
    if (!hasReported) record.set("userActionDisabled", false);
    hasReported = true;
  }, isResumed);
  if (stopped) return false;
  await sleep(resultDelay);
  const [latest] = await getSpeedTestResults();
  const { downloadBandwidth, uploadBandwidth } = speedsOf(latest?.speedTestResult);
  record.set("speedTimestamp", latest?.timestamp ?? "");
  qos.rebase();
  qos.set({ downstreamBandwidthbps: downloadBandwidth * 1000, upstreamBandwidthbps: uploadBandwidth * 1000 });
  return true;
}

function report({ outcome, message }: SaveResult): void {
  if (outcome === "saved") return;
  record.set("speedTimestamp", "");
  speedCheckEvents.emit("saveFailed", message);
}

function codeOf(error: unknown): string {
  console.warn("The speed check failed:", messageOf(error));
  return failureOf(error).result ?? "";
}
