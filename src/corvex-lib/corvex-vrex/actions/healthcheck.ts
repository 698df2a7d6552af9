import * as v from "valibot";
import { type Infer, lenientArray } from "../../../runtime/schema";
import { type ActionsOf, read, takes, write } from "../family";

/** Each figure is there once its step has ended. */
const SpeedTestResult = v.object({
  /** "Success" for a good run; always there in a stored result */
  exitCode: v.optional(v.string()),
  /** Milliseconds */
  latency: v.optional(v.number()),
  /** Kilobits per second */
  downloadBandwidth: v.optional(v.number()),
  uploadBandwidth: v.optional(v.number()),
});
export type SpeedTestResult = Infer<typeof SpeedTestResult>;

const HealthCheckProgress = v.object({
  /** The step that runs now: "latency", "downloadBandwidth" or "uploadBandwidth" */
  stepName: v.optional(v.string()),
  allStepsDone: v.optional(v.boolean()),
  stopped: v.optional(v.boolean()),
  speedTestResult: v.optional(SpeedTestResult),
});
export type HealthCheckProgress = Infer<typeof HealthCheckProgress>;

const HealthCheckResult = v.object({
  /** By the router's clock */
  timestamp: v.string(),
  speedTestResult: v.optional(SpeedTestResult),
});
export type HealthCheckResult = Infer<typeof HealthCheckResult>;

export const actions = {
  "/healthcheck/StartHealthCheck": write<{ module: string }>(),
  "/healthcheck/GetHealthCheckProgress": read(HealthCheckProgress),
  "/healthcheck/StopHealthCheck": write(),
  /** Newest first */
  "/healthcheck/GetHealthCheckResults": takes<{ module: string; count: number }>().gives(
    v.object({ healthCheckResults: lenientArray(HealthCheckResult) }),
  ),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
