/*
 * Reports errors and backhaul counts to mintReport, and writes samples to the console. Error
 * reports share one module-wide timer, while the backhaul report goes out as soon as its fetch has
 * answered.
 */
import { deviceManager } from "../../../../corvex-lib/device-manager";
import { backhaulDevicesModel } from "../../../../extensions/models/routerAdminModel";
import type { MotionRealtimeSample } from "../../../../extensions/motion/records";
import { mintReport } from "../../../../extensions/reports/mintReport";
import { type DisplayErrorCode, ErrorCodesDescriptions } from "../../../../shared/sharedMotion/codes";

/**
 * Shared by all error codes: if one comes at 0 ms and another at 400 ms, only the second is sent,
 * at 1400 ms.
 */
let pendingReport: ReturnType<typeof setTimeout> | undefined;

/** Debounced by a second: the service pushes the same stop several times. */
export function reportErrorToSplunk(errorCode: DisplayErrorCode, reason = "unknown"): void {
  const description = ErrorCodesDescriptions[errorCode];
  clearTimeout(pendingReport);
  pendingReport = setTimeout(
    () => mintReport.logEvent("MOTION: Error code found", { errorCode, description, reason }),
    1000,
  );
}

export async function reportBackhaul(): Promise<void> {
  // A failed fetch becomes undefined, and the report is left out.
  const answer = await backhaulDevicesModel.fetch({ isQuiet: true }).catch(() => undefined);
  if (!answer) return;
  const count = (type: string) =>
    answer.output.backhaulDevices.filter(({ connectionType }) => connectionType === type).length;
  mintReport.logEvent("MOTION: Backhaul devices available on init", {
    slaveNodeCount: deviceManager.nodes.getSlaves().length,
    wiredDeviceCount: count("Wired"),
    wirelessDeviceCount: count("Wireless"),
  });
}

/** One short line for an ordinary sample, and all of an unusual one. */
export function logSample(sample: MotionRealtimeSample): void {
  const locations = sample.l ?? [];
  // A missing `s` counts as -1 and so makes a sample unusual, as does an empty location list. An
  // ordinary one reads like "1, 40, a, 1, 40".
  const isOrdinary =
    locations.length > 0 && [sample, ...locations].every(({ d, s = -1 }) => d >= 0 && s >= 0);
  const values = [sample.d, sample.s, ...locations.flatMap(({ d_id, d, s }) => [d_id, d, s])];
  console.log("MOTION: md-realtime", isOrdinary ? values.join(", ") : JSON.stringify(sample));
}
