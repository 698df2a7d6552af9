/*
 * Runs a simulated speed check, step by step on the home's clock, and keeps its results. Starting
 * a check makes a progress object that the chain of timers fills in and that the progress action
 * copies out. Stopping only marks this object; the next timer sees the mark and ends the chain.
 */
import type {
  HealthCheckProgress,
  HealthCheckResult,
} from "../../../src/corvex-lib/corvex-vrex/actions/healthcheck";
import { featureState } from "../../featureState";
import { type Family, Refusal } from "../call";
import type { Router } from "../router";

/**
 * In running order, with milliseconds. The names are also the keys of the measured values in
 * `line`. A full run takes 27 seconds.
 */
const steps = [
  ["latency", 3000],
  ["downloadBandwidth", 12_000],
  ["uploadBandwidth", 12_000],
] as const;

export const speedCheckOf = featureState("speedCheck", (_: Router) => ({
  /** Milliseconds and kilobits per second */
  line: { latency: 11, downloadBandwidth: 312_400, uploadBandwidth: 41_800 },
  /** Of the running or the last check */
  progress: undefined as HealthCheckProgress | undefined,
  /** Newest first */
  results: [] as HealthCheckResult[],
}));

const isRunning = (progress: HealthCheckProgress | undefined): progress is HealthCheckProgress =>
  progress !== undefined && !progress.allStepsDone && !progress.stopped;

/** Runs the step with this index, and the ones after it. */
function measure(router: Router, progress: HealthCheckProgress, index = 0): void {
  const { line, results } = speedCheckOf(router);
  /** Only the stored result says how the run ended. */
  const finish = (exitCode: string) => {
    progress.allStepsDone = true;
    const speedTestResult = { ...progress.speedTestResult, exitCode };
    results.unshift({ timestamp: new Date(router.now).toISOString(), speedTestResult });
  };
  // After the third step the index is 3, which finds no step: the run has succeeded.
  const step = steps[index];
  if (!step) {
    finish("Success");
    return;
  }
  const [name, duration] = step;
  progress.stepName = name;
  router.world.clock.after(duration, () => {
    // The timer of a stopped run still fires once, but it stores no result and starts no further
    // step.
    if (progress.stopped) return;
    // Looked at only when a step ends: a connection lost and regained within the 12 seconds of a
    // download goes unnoticed.
    if (!router.isOnline) return finish("NoInternet");
    // Builds a new object, because progress answers are shallow copies: one already given keeps
    // the values it had.
    progress.speedTestResult = { ...progress.speedTestResult, [name]: line[name] };
    measure(router, progress, index + 1);
  });
}

export const healthcheck: Family = {
  "/healthcheck/StartHealthCheck": (router, { module }) => {
    const check = speedCheckOf(router);
    if (!router.settings.healthCheckModules.includes(module))
      throw new Refusal("ErrorUnknownHealthCheckModule");
    if (isRunning(check.progress)) throw new Refusal("ErrorHealthCheckAlreadyRunning");
    // A new object for each run. The last timer of a stopped run still holds the old one, so it
    // cannot disturb a check started right after.
    check.progress = { allStepsDone: false, stopped: false, speedTestResult: {} };
    measure(router, check.progress);
  },
  "/healthcheck/GetHealthCheckProgress": (router) => {
    const { progress } = speedCheckOf(router);
    // Refused only before the first check; a finished or stopped one can still be read.
    if (!progress) throw new Refusal("ErrorHealthCheckNotRunning");
    return { ...progress };
  },
  "/healthcheck/StopHealthCheck": (router) => {
    const { progress } = speedCheckOf(router);
    if (!isRunning(progress)) throw new Refusal("ErrorHealthCheckNotRunning");
    progress.stopped = true;
  },
  "/healthcheck/GetHealthCheckResults": (router, { count }) => ({
    healthCheckResults: speedCheckOf(router).results.slice(0, count),
  }),
};
