import type {
  HealthCheckProgress,
  SpeedTestResult,
} from "../../../corvex-lib/corvex-vrex/actions/healthcheck";
import { holdPolling } from "../../../extensions/models/devicelist/polling";
import { backButtonController } from "../../../libs/backButtonController";
import { messageOf } from "../../../runtime/failures";
import { globalEvent } from "../../../runtime/globalEvent";
import { sleep } from "../../../runtime/sleep";
import { speedsOf, startSpeedTest, stopSpeedTest } from "../../../shared/sharedSpeedTest";
import { failureOf } from "../../../vrex-js/failure";
import type { Step } from "./pictures";
import { readBackhaul, reportResult } from "./report";

declare module "../../../runtime/globalEvent" {
  interface GlobalEvents {
    /** A speed check begins or ends. */
    "dashboard:setDevPriNav": [action: "disable" | "enable"];
  }
}

const startDelay = 2000;
const steps: Readonly<Record<string, Step>> = { downloadBandwidth: "download", uploadBandwidth: "upload" };

/** One check by the router, with what it holds meanwhile: the device polling, two menu rows, at first the back key. */
export class Run {
  state: Step | "completed" | "failed" | "stopped" = "waiting";
  figures: SpeedTestResult = {};
  /** The router's name for a failure */
  errorCode: string | undefined;

  readonly #onChange: () => void;
  #releasePolling: (() => void) | undefined;
  #isLeft = false;
  /** The router has reported on the check. An earlier stop could overtake the start. */
  #isStoppable = false;
  #locksNavigation = false;

  constructor(onChange: () => void) {
    this.#onChange = onChange;
  }

  async start(): Promise<void> {
    this.#hold();
    readBackhaul();
    try {
      await sleep(startDelay);
      if (!this.#isLeft) await this.#measure();
    } catch (error) {
      console.warn("The speed check failed:", messageOf(error));
      this.errorCode = failureOf(error).result;
      this.#show("failed");
    }
    this.#release();
  }

  /** The page is left: a pending start is withdrawn, a running check is stopped. */
  leave(): void {
    this.#isLeft = true;
    this.#lockNavigation(false);
    if (this.state === "waiting") this.#release();
    if (!this.#releasePolling) return;
    globalEvent.emit("menu:setNavState", { ids: ["vantrel_nodes_speed_test"], action: "disable" });
    if (this.#isStoppable) this.#stop();
  }

  async #measure(): Promise<void> {
    const startedAt = Date.now();
    this.#show("ping");
    const { stopped, speedTestResult } = await startSpeedTest((progress) => this.#follow(progress));
    if (stopped || this.#isLeft) return this.#show("stopped");
    // The exit code may stand in the stored result alone.
    const speeds = speedsOf({ exitCode: "Success", ...speedTestResult });
    reportResult({ ...speedTestResult, ...speeds }, Date.now() - startedAt);
    this.#show("completed", speedTestResult);
  }

  #follow({ stepName = "", speedTestResult }: HealthCheckProgress): void {
    if (this.#isLeft && !this.#isStoppable) this.#stop();
    this.#isStoppable = true;
    this.#lockNavigation(false);
    this.#show(steps[stepName] ?? "ping", speedTestResult);
  }

  #stop(): void {
    stopSpeedTest().catch((error: unknown) => {
      console.warn("The speed check could not be stopped:", messageOf(error));
      this.#release();
    });
  }

  #show(state: Run["state"], figures: SpeedTestResult = {}): void {
    this.state = state;
    this.figures = figures;
    if (!this.#isLeft) this.#onChange();
  }

  #hold(): void {
    this.#releasePolling = holdPolling();
    this.#lockNavigation(true);
    globalEvent.emit("menu:setNavState", { ids: ["vantrel_prioritization"], action: "disable" });
    globalEvent.emit("dashboard:setDevPriNav", "disable");
  }

  /** Only once, so that a run which was left cannot release what the next one holds. */
  #release(): void {
    if (!this.#releasePolling) return;
    this.#releasePolling();
    this.#releasePolling = undefined;
    this.#lockNavigation(false);
    const ids = ["vantrel_nodes_speed_test", "vantrel_prioritization"];
    globalEvent.emit("menu:setNavState", { ids, action: "enable" });
    globalEvent.emit("dashboard:setDevPriNav", "enable");
  }

  #lockNavigation(isLocked: boolean): void {
    if (isLocked === this.#locksNavigation) return;
    this.#locksNavigation = isLocked;
    backButtonController.suspend(isLocked);
    globalEvent.emit("menu:setHamburgerState", isLocked ? "disable" : "enable");
  }
}
