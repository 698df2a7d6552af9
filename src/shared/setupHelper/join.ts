import { deviceManager } from "../../corvex-lib/device-manager";
import { globalEvent } from "../../runtime/globalEvent";
import { navigate } from "../../runtime/navigate";
import type { Sandbox } from "../../runtime/sandbox";
import { shown } from "../../runtime/screens";
import { session } from "../../runtime/store";
import type { Failure } from "../../vrex-js/failure";
import { ble } from "../bluetooth";
import { setupState } from "../setupState";
import { childNodeTimeouts } from "../util";
import { Logger } from "./logger";
import { dropLink } from "./relay";
import { isOverBluetooth, log, services } from "./transport";

export type StepName =
  | `got ${"ID" | "AP" | "PIN"}`
  | `started ${"server" | "client"}`
  | `${"onboarding" | "optimization" | "backhaul"} complete`;

declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    /** A step of a child's onboarding has taken too long. */
    triggerStopReconnecting: [];
    isChildNodeRestarting: [];
  }
}

/** Gets the milliseconds that are left of the time for a join; zero or less when it is used up. */
export type KeepMonitoring = (remaining: number) => void;

type TimeoutName =
  "idle" | "onboarding" | "connectivity optimization" | "backhaul performance" | "onboarding failed";

const onboardingTimeMS = childNodeTimeouts({ id: "onboarding" }) * 1000;
/** Milliseconds for a whole join, before a restarting child is looked for, and between two looks */
const time = { join: 410_000, restart: 45_000, look: 10_000 };

/** Never settles: a time limit, the reboot handling, the caller's callback or a reset has taken the flow over. */
export const handedOn = () => new Promise<never>(() => {});

export const btConnectionType = () => (isOverBluetooth() ? "D2N" : "N2N");

function remainingTime(): number {
  const remaining = time.join - (Date.now() - (setupState.get("timestamp") ?? Date.now()));
  log("info", "Remaining time", remaining, shown.path);
  return remaining;
}

/** One child's onboarding: how far it has come, the time limit of its current step, and the child's restart */
export class Join {
  uuid = "";
  latestSlaveSetupState: { step: StepName } | string | undefined;
  onboardingHasStarted = false;
  onboardingComplete = false;
  slaveSetupApError = false;
  handlingReboot = false;
  /** The flow has been handed on: late answers are ignored. */
  breakPromise = false;
  keepMonitoring: KeepMonitoring = () => {};
  logger = new Logger();
  #timeout: { timer: ReturnType<typeof setTimeout>; act(): void } | undefined;
  #rebootPoll: ReturnType<typeof setTimeout> | undefined;
  #handOver: ReturnType<typeof setTimeout> | undefined;

  reach(step: StepName): void {
    this.latestSlaveSetupState = { step };
    services().events.emit("slaveSetupStatus", step);
  }

  failure(status: string, cause?: Failure): Error {
    const { onboardingHasStarted, latestSlaveSetupState } = this;
    const details = cause && {
      error: cause.error ?? cause.result,
      onboardingHasStarted,
      latestSlaveSetupState,
    };
    return Object.assign(new Error(status), { status }, details);
  }

  /** Ends every timer. */
  stop(): void {
    this.breakPromise = true;
    this.#endHandleReboot();
    clearTimeout(this.#handOver);
  }

  handOverAfter(milliseconds: number): void {
    this.#handOver = setTimeout(() => this.keepMonitoring(remainingTime()), milliseconds);
  }

  /** Replaces the running time limit. */
  createTimeout(name: TimeoutName, seconds: number, tempVars?: Sandbox["tempVars"]): void {
    this.cancelTimeout();
    const act = () => this.#timeOut(name, tempVars);
    this.#timeout = { timer: setTimeout(act, seconds * 1000), act };
  }

  cancelTimeout(): void {
    clearTimeout(this.#timeout?.timer);
    this.#timeout = undefined;
  }

  handleReboot(): void {
    if (this.handlingReboot) return;
    if (remainingTime() <= 0) {
      if (this.#timeout) this.#timeout.act();
      else this.#timeOut("backhaul performance");
      return;
    }
    this.handlingReboot = true;
    ble.set({ isChildNodeRestarting: true });
    // The restart may have ended the link already.
    dropLink().catch(() => {});
    this.#rebootPoll = setTimeout(() => void this.#monitorChildNode(), time.restart);
  }

  async #monitorChildNode(): Promise<void> {
    const isRead = await deviceManager.getDevices(true).then(Boolean, () => false);
    // Without the list the step's time limit decides, if one runs.
    if (!this.handlingReboot || (!isRead && this.#timeout)) return;
    if (!isRead || !deviceManager.getDeviceByMACAddress(session.get("nthNodeMAC") ?? "")?.isOnline) {
      if (this.#timeout || remainingTime() > 0)
        this.#rebootPoll = setTimeout(() => void this.#monitorChildNode(), time.look);
      else this.#timeOut("backhaul performance");
      return;
    }
    this.stop();
    services().mintReport.logEvent("NS: NN - Keep monitoring after reboot", { step: "childNodeReboot" });
    this.keepMonitoring(remainingTime());
  }

  #endHandleReboot(): void {
    this.handlingReboot = false;
    clearTimeout(this.#rebootPoll);
    ble.set({ isChildNodeRestarting: false });
    this.cancelTimeout();
  }

  #timeOut(step: TimeoutName, tempVars?: Sandbox["tempVars"]): void {
    const sandbox = services();
    const wasRestarting = this.handlingReboot;
    const details = { step, btConnectionType: btConnectionType() };
    const handOver = (event: string, after: number) => {
      sandbox.mintReport.logEvent(`NS: NN - ${event} after timeout`, details);
      this.handOverAfter(after);
    };
    this.stop();
    globalEvent.emit("triggerStopReconnecting");
    const hasFailed = step === "onboarding failed";
    this.logger.report(
      hasFailed ? "NS: NN - Onboarding Failure" : `NS: NN - ${step} timeout`,
      "xConnect",
      details,
    );

    if (step === "backhaul performance") {
      session.set("xConnectSuccess", "true");
      sandbox.tempVars = tempVars;
      if (this.onboardingComplete && !wasRestarting) handOver("Keep monitoring", 0);
      else navigate("vantrel_nodes_setup/restartNode");
    } else if (!hasFailed && this.onboardingComplete) handOver("Keep monitoring", 0);
    else if (!hasFailed && this.onboardingHasStarted && !this.slaveSetupApError)
      handOver("Wait for onboarding", onboardingTimeMS);
    else navigate("vantrel_nodes_setup/startOver");
  }
}
