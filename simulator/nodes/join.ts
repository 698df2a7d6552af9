import type { SlaveSetupStatus } from "../../src/corvex-lib/corvex-vrex/actions/nodes/plyvo";
import { Refusal } from "../router/call";
import type { Router } from "../router/router";
import type { NewNode } from "./newNode";

const phases = ["Onboarding", "ConnectivityOptimization", "BackhaulPerformance"] as const;
type Phase = (typeof phases)[number];

/** How a join differs from the usual one. */
export interface JoinMishap {
  /** This phase ends in "Failed". */
  failsIn?: Phase;
  /** Seconds after that failure until the node reports "Idle" again */
  idleAfter?: number;
  /** This phase never ends. */
  hangsIn?: Phase;
  /** While the backhaul is measured the status cannot be read, unless the node `answers`. It may also restart. */
  backhaul?: "answers" | "restarts";
  /** Seconds after the join until the parent lists the child */
  listedAfter?: number;
}

/** The app reads the status every 5 seconds, and must see this state before the backhaul phase hides it. */
const optimizedFor = 12_000;
/** Milliseconds for which a parent keeps the status of a join that has ended */
const rememberedFor = 120_000;

/** One attempt of a node to become the child of the parent whose setup access point it was given. */
export class Join {
  readonly parent: Router | undefined;
  isRunning = true;
  /** The parent no longer knows of this attempt. */
  isForgotten = false;
  readonly #node: NewNode;
  readonly #mishap: JoinMishap;
  #status: SlaveSetupStatus = { slaveSetupState: "Idle", slaveSetupProgress: "NotStarted" };

  constructor(node: NewNode, setupAP: string) {
    this.#node = node;
    this.#mishap = node.mishap ?? {};
    node.mishap = undefined;
    this.parent = node.router.world.routers.find(({ plyvo }) => plyvo.setupAP === setupAP);
    void this.#run();
  }

  get status(): SlaveSetupStatus {
    const { slaveSetupState, slaveSetupProgress } = this.#status;
    const isMeasuring = slaveSetupState === "BackhaulPerformance" && slaveSetupProgress === "Running";
    if (isMeasuring && this.#mishap.backhaul !== "answers") throw new Refusal("_ErrorUnexpected");
    return this.#status;
  }

  async #run(): Promise<void> {
    const { router, timing, pin } = this.#node;
    const { failsIn, idleAfter, hangsIn, backhaul, listedAfter = 0 } = this.#mishap;
    const { parent } = this;
    const { sleep } = router.world.clock;

    await sleep(timing.idle);
    for (const phase of phases) {
      const isLast = phase === "BackhaulPerformance";
      this.#status = { slaveSetupState: phase, slaveSetupProgress: "Running" };
      if (phase === hangsIn) {
        this.isRunning = false;
        return;
      }
      if (isLast && backhaul === "restarts") router.restart(timing.boot);
      await sleep(isLast ? Math.min(timing.running, 15_000) : timing.running);

      const isAdmitted = parent?.plyvo.pins.has(pin) ?? false;
      const hasNoPower = router.state === "off" && backhaul !== "restarts";
      if (!isAdmitted || hasNoPower || phase === failsIn) {
        const error = !isAdmitted && { slaveSetupLastError: "ErrorSetupAPConnectionFailed" };
        this.#status = { slaveSetupState: phase, slaveSetupProgress: "Failed", ...error };
        this.#end();
        if (idleAfter === undefined) return;
        await sleep(idleAfter * 1000);
        this.#status = { slaveSetupState: "Idle", slaveSetupProgress: "NotStarted" };
        return;
      }
      this.#status = { slaveSetupState: phase, slaveSetupProgress: "Success" };
      if (!isLast) await sleep(phase === "Onboarding" ? timing.success : optimizedFor);
    }

    this.#end();
    this.#node.becomeChild();
    await sleep(listedAfter * 1000);
    parent?.devices.addNode(router.node);
  }

  #end(): void {
    this.isRunning = false;
    this.#node.router.world.clock.after(rememberedFor, () => {
      this.isForgotten = true;
    });
  }
}
