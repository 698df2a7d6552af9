import type { SlaveSetupStatus } from "../../corvex-lib/corvex-vrex/actions/nodes/plyvo";
import { getCurrentTraces } from "../../libs/log/traces";
import { sleep } from "../../runtime/sleep";
import { type Failure, failureOf } from "../../vrex-js/failure";
import { ble } from "../bluetooth";
import { stage } from "../constants";
import { setupState } from "../setupState";
import { childNodeTimeouts, willChildNodeRestart } from "../util";
import { classOf } from "./errors";
import { btConnectionType, handedOn, type Join, type StepName } from "./join";
import { Logger } from "./logger";
import { _startPlyvo } from "./onboarding";
import { isOverBluetooth, logKey, retryPause, send, services } from "./transport";

type Step = "idle" | "onboarding" | "optimization" | "backhaul" | "done" | "failed";

/** The step of a state while it runs, and once it has succeeded */
const stepsOfState: Readonly<Partial<Record<string, readonly [Step, Step]>>> = {
  Onboarding: ["onboarding", "optimization"],
  ConnectivityOptimization: ["optimization", "backhaul"],
  BackhaulPerformance: ["backhaul", "done"],
};
/** The part of the join that has ended when a step begins */
const marks: Partial<Record<Step, string>> = {
  optimization: "onboarding",
  backhaul: "connectivity",
  done: "backhaul",
};

const mostFailures = 5;
const maxRetries = 1;
/** Milliseconds between two answers after which the steps' times are measured anew */
const longestGap = 30_000;

function stepOf({
  slaveSetupState: state,
  slaveSetupProgress: progress,
}: SlaveSetupStatus): Step | undefined {
  if (state === "Onboarding" && progress === "Failed") return "failed";
  if (progress === "Success") return stepsOfState[state]?.[1];
  return progress === "Running" || progress === "NotStarted" ? stepsOfState[state]?.[0] : undefined;
}

/** Polls a joining child's status, and turns it into steps. */
export class Monitor {
  readonly #join: Join;
  readonly #applied = new Set<Step>();
  #current: "normal" | "toRetry" | "retrying" = "normal";
  #retries = 0;
  #previousSlaveSetupState = "";
  #lastAnswerAt = Number.NEGATIVE_INFINITY;

  constructor(join: Join) {
    this.#join = join;
  }

  /** Resolves when the child has ended its backhaul check. */
  async run(): Promise<void> {
    const join = this.#join;
    this.#saveResumePoint();
    for (let failures = 0; ; await sleep(retryPause)) {
      if (join.breakPromise) return handedOn();
      const status = await this.#read();
      if (join.breakPromise || join.handlingReboot) return handedOn();
      if ("kind" in status) {
        if (this.#isRestart(status)) {
          join.handleReboot();
          return handedOn();
        }
        if (++failures > mostFailures) return this.#giveUp(status);
        continue;
      }
      const verdict = this.#checkStatus(status);
      if (verdict === "stop") return;
      if (verdict === "retry") {
        this.#current = "retrying";
        this.#retries++;
        this.#applied.clear();
        join.cancelTimeout();
        await _startPlyvo(join);
        return this.run();
      }
    }
  }

  #read(): Promise<SlaveSetupStatus | Failure> {
    const child = isOverBluetooth() ? {} : { deviceID: this.#join.uuid };
    return send("/nodes/plyvo/GetSlaveSetupStatus", child).then(({ output }) => output, failureOf);
  }

  /** The phone's own link also drops for other reasons; the next request connects again. */
  #isRestart(failure: Failure): boolean {
    if (classOf(failure) !== "RESTART") return false;
    if (!isOverBluetooth() || failure.kind === "refused") return true;
    return this.#join.latestSlaveSetupState === "BackhaulPerformance" && willChildNodeRestart(services());
  }

  #saveResumePoint(): void {
    setupState.set({
      stage: stage.RESUME,
      path: "newNodeConnect",
      networkID: services().connectivity.getCredentials().networkId,
      timestamp: Date.now(),
      opts: { uuid: this.#join.uuid },
    });
    setupState.save();
  }

  #checkStatus(status: SlaveSetupStatus): "continue" | "retry" | "stop" {
    const join = this.#join;
    const { slaveSetupState: state, slaveSetupProgress: progress } = status;
    join.latestSlaveSetupState = state;
    if (state === "Onboarding" && progress === "Running") join.onboardingHasStarted = true;
    if (status.slaveSetupLastError) join.slaveSetupApError = true;
    if (Date.now() - this.#lastAnswerAt >= longestGap) join.logger = new Logger();
    this.#lastAnswerAt = Date.now();

    const hasFallenBack = this.#current === "toRetry" || this.#previousSlaveSetupState === "Onboarding";
    if (state === "Idle" || stepsOfState[state]) this.#previousSlaveSetupState = state;
    if (state === "Idle" && hasFallenBack && this.#current !== "retrying") return "retry";

    const step = state === "Idle" ? "idle" : stepOf(status);
    if (step) this.#apply(step);
    // A child that reports only states unknown to the app needs a time limit too.
    else if (this.#applied.size === 0) this.#apply("idle");
    if (step !== "done") return "continue";
    join.logger.writeMint("NS: NN - XConnect Success", "xConnect", { btConnectionType: btConnectionType() });
    return "stop";
  }

  /** A step takes effect once, however often it is reported. */
  #apply(step: Step): void {
    const join = this.#join;
    const mark = marks[step];
    if (mark) join.logger.mark(mark);
    if (this.#applied.has(step)) return;
    this.#applied.add(step);
    const seconds = childNodeTimeouts({ id: step, sandbox: services() });
    switch (step) {
      case "idle":
      case "onboarding":
        ble.set({ slaveSetupState: step });
        join.createTimeout(step, seconds);
        break;
      case "optimization":
        ble.set({ slaveSetupState: "connectivityOptimization" });
        this.#complete("onboarding complete");
        join.createTimeout("connectivity optimization", seconds);
        break;
      case "backhaul":
        ble.set({ slaveSetupState: "backhaulPerformance" });
        this.#current = "normal";
        this.#complete("optimization complete");
        join.createTimeout("backhaul performance", seconds, {
          restartKestro: true,
          uuid: join.uuid,
          xConnectSuccess: true,
        });
        break;
      case "done":
        this.#complete("backhaul complete");
        join.cancelTimeout();
        break;
      case "failed":
        if (this.#retries < maxRetries) this.#current = "toRetry";
        // The retry begins when the child is idle again. One that never gets there has failed for good.
        join.createTimeout("onboarding failed", this.#retries < maxRetries ? seconds : 5);
    }
  }

  #complete(step: StepName): void {
    Object.assign(this.#join, { onboardingComplete: true, onboardingHasStarted: false });
    setupState.set({ onboarding: "complete" });
    this.#join.reach(step);
  }

  #giveUp(error: Failure): Promise<never> {
    const join = this.#join;
    const details = { error, traces: getCurrentTraces(logKey) };
    join.logger.writeMint("NS: XC - retries failed extra data", "xConnect");
    join.cancelTimeout();
    if (!join.onboardingComplete) {
      join.logger.report("NS: XC - retries failed", undefined, details);
      throw join.failure("_monitorPlyvo failure", error);
    }
    const step = this.#previousSlaveSetupState || "monitoringFailed";
    join.logger.report("NS: NN - Keep monitoring after failure", undefined, { step, ...details });
    ble.updateBleConnectionTracking({ setupHelperStepFailure: step });
    join.handOverAfter(retryPause);
    return handedOn();
  }
}
