import { healthCheckMonitor } from "../corvex-lib/corvex-util/healthCheckMonitor";
import type { HealthCheckProgress, SpeedTestResult } from "../corvex-lib/corvex-vrex/actions/healthcheck";
import { Failure } from "../vrex-js/failure";

const module = "SpeedTest";
const timeout = 35_000;

/**
 * Has the router measure its line. Resolves with the last progress record: `allStepsDone` or `stopped`. `joins`: a
 * check that runs already will do.
 */
export const startSpeedTest = (onProgress: (progress: HealthCheckProgress) => void, joins = false) =>
  healthCheckMonitor.start(module, {
    joins,
    request: { timeout },
    pollingTimeout: timeout,
    onProgress,
  });

export const stopSpeedTest = () => healthCheckMonitor.stop();

/** The latest stored run, good or bad, as a list of at most one */
export const getSpeedTestResults = () => healthCheckMonitor.getResults(module, 1);

/** The bandwidths of a good run. Throws for any other, so that a failed check never passes for a speed. */
export function speedsOf({ exitCode, downloadBandwidth, uploadBandwidth }: SpeedTestResult = {}) {
  if (exitCode !== "Success" || downloadBandwidth === undefined || uploadBandwidth === undefined) {
    throw new Failure("refused", { result: exitCode ?? "NoResult" });
  }
  return { downloadBandwidth, uploadBandwidth };
}
