import { inTime } from "../runtime/inTime";
import type { Sandbox } from "../runtime/sandbox";
import { local, session } from "../runtime/store";

/** A progress bar that is sized by the remaining time needs a positive one. */
const leastRemaining = 0.3;

/** A countdown in seconds. Without a duration it never ends. */
export class Timer {
  duration: number;
  #start = Date.now();

  constructor(duration = Number.POSITIVE_INFINITY) {
    this.duration = duration;
  }

  isExpired(): boolean {
    return this.#elapsed >= this.duration;
  }

  reset(newDuration?: number): void {
    this.#start = Date.now();
    this.duration = newDuration || this.duration;
  }

  getRemaining(): number {
    return Math.max(leastRemaining, this.duration - this.#elapsed);
  }

  get #elapsed(): number {
    return (Date.now() - this.#start) / 1000;
  }
}

export const localOrDefault = (key: string, def = ""): string => local.get(key) || def;
export const sessionOrDefault = (key: string, def = ""): string => session.get(key) || def;

export function getModelType(model: string): "mesh" | "node" | "router" {
  if (/RK/i.test(model)) return "mesh";
  return /Q[XV]/i.test(model) ? "node" : "router";
}

/** The end of the name of a model's picture */
export function getSuffix(model: string): string {
  if (["QX100", "QV100", "QZ10"].includes(model)) return "_zu";
  if (["QX300K", "QX100K"].includes(model)) return "_blk";
  if (model === "QX100E") return "_p";
  return /RK/i.test(model) ? "_router" : "";
}

/** A parent passes its transmit region on to a child that is added later, and the child then restarts. */
export function willChildNodeRestart(sandbox?: Pick<Sandbox, "sharedModels">): boolean {
  if (!sandbox?.sharedModels) {
    console.error("willChildNodeRestart: sharedModels is missing");
    return false;
  }
  const { country, isPowerTableSelectable } =
    sandbox.sharedModels.routerAdmin?.powerTableModel.attributes ?? {};
  const isFromMenu = Boolean(session.get("addNimbraFromMenu"));
  return (
    local.get("isPowerTableSupported") === "true" && isFromMenu && Boolean(country && isPowerTableSelectable)
  );
}

interface Step {
  id: string;
  usingBt?: boolean;
  sandbox?: Pick<Sandbox, "sharedModels">;
}

/** The seconds that a step of a child's onboarding may take */
export function childNodeTimeouts({ id, usingBt, sandbox }: Step): number {
  switch (id) {
    case "idle":
      return 20;
    case "started client":
      return usingBt ? 10 : 64;
    case "onboarding":
    case "optimization":
      return 210;
    case "backhaul":
      return sandbox && willChildNodeRestart(sandbox) ? 270 : 125;
    case "kestro":
      return 30;
    default:
      return 125;
  }
}

export function childNodeRemainingTime(onboardingComplete: boolean): number {
  const steps = [...(onboardingComplete ? [] : ["onboarding"]), "optimization", "backhaul", "kestro"];
  return steps.reduce((sum, id) => sum + childNodeTimeouts({ id }), 0);
}

/** Settles like `promise`, or fails after `ms`. `action` names the work in the log. */
export function promiseTimeout<Result>(promise: Promise<Result>, ms: number, action = ""): Promise<Result> {
  const label = `${Date.now()} ${action}: `;
  return inTime(promise, ms, () => {
    console.warn(`Rejected Utils promiseTimeout - ${label}Race promise with ${ms}ms timeout`);
    return new Error(`${label}Timed out in ${ms}ms.`);
  });
}
