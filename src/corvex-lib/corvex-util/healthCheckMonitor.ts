import { sleep } from "../../runtime/sleep";
import { Failure, failureOf } from "../../vrex-js/failure";
import { vrex } from "../corvex-vrex";
import type { HealthCheckProgress, HealthCheckResult } from "../corvex-vrex/actions/healthcheck";
import { isRefusedPassword } from "../corvex-vrex/answer";
import type { RequestOptions } from "../corvex-vrex/contract";

interface StartOptions {
  request: RequestOptions;
  /** Milliseconds without an answer after which the check counts as failed */
  pollingTimeout: number;
  /** A check that runs already is followed in place of a new one. */
  joins?: boolean;
  onProgress(progress: HealthCheckProgress): void;
}

const pollInterval = 1000;
/** A check takes about half a minute. One that is still running after this many polls will not end. */
const maxPolls = 180;
const pollOptions = { noCaching: true, noRetries: true, disablePause: true, timeout: 7000 };
const startPause = 2000;

/** The router's refusal while another check runs */
export const alreadyRunning = "ErrorHealthCheckAlreadyRunning";

const signedInRouter = () => vrex.cache.deviceInfo?.serialNumber;

/** Tries twice. After a lost answer, the check that the second try finds running is the first one's. */
async function begin(module: string, request: RequestOptions, joins: boolean): Promise<void> {
  const router = signedInRouter();
  const send = () =>
    vrex
      .send("/healthcheck/StartHealthCheck", { module }, { ...request, noRetries: true })
      .then(() => undefined, failureOf);
  const first = await send();
  if (!first || (joins && first.result === alreadyRunning)) return;
  if (first.kind === "interrupted" || isRefusedPassword(first)) throw first;
  await sleep(startPause);
  if (signedInRouter() !== router) throw first;
  const second = await send();
  if (second && !(first.kind === "lost" && second.result === alreadyRunning)) throw second;
}

/** Runs the health-check modules of the router's firmware. */
export const healthCheckMonitor = {
  /** Reports the steps of the check, and resolves with its last record: `allStepsDone` or `stopped`. */
  async start(module: string, { request, pollingTimeout, joins = false, onProgress }: StartOptions) {
    const router = signedInRouter();
    await begin(module, request, joins);
    let silentSince: number | undefined;
    for (let poll = 0; poll < maxPolls && signedInRouter() === router; poll++) {
      const askedAt = Date.now();
      const answer = await vrex
        .send("/healthcheck/GetHealthCheckProgress", {}, pollOptions)
        .catch((failure) => {
          silentSince ??= askedAt;
          if (Date.now() - silentSince >= pollingTimeout) throw failure;
        });
      if (answer) {
        silentSince = undefined;
        if (answer.output.allStepsDone || answer.output.stopped) return answer.output;
        onProgress(answer.output);
      }
      await sleep(pollInterval);
    }
    throw new Failure("lost", { result: "ErrorHealthCheckUnfinished" });
  },

  /** The running check then reports `stopped`. */
  async stop(): Promise<void> {
    await vrex.send("/healthcheck/StopHealthCheck");
  },

  /** Newest first */
  async getResults(module: string, count: number): Promise<readonly HealthCheckResult[]> {
    const request = { module, count };
    const { output } = await vrex.send("/healthcheck/GetHealthCheckResults", request, { noCaching: true });
    return output.healthCheckResults;
  },
};
