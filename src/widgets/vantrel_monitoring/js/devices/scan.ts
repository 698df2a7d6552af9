import { MotionSensingBotScanningStatus } from "../../../../extensions/models/motionModel";
import { engineManager } from "../../../../extensions/motion/engineManager";
import { create } from "../../../../runtime/create";

const pollPause = 3000;
const usualSeconds = 120;
/** Polls that fail, or that come before the router says that it searches */
const mostFailures = 4;

/** Follows the router's search for devices that can sense. The search itself goes on when this stops. */
export class DeviceScan {
  /** The ids that the router found, none after a failure; undefined while it searches */
  found: string[] | undefined;
  /** The router did not answer, so the search may still run, or have found more. */
  isLost = false;
  percent = 0;
  /** A poll has seen time left. */
  takesTime = false;

  readonly #onChange: () => void;
  #totalSeconds: number;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #isStopped = false;
  #isStarted = false;

  /** `before`: the scan that this one goes on with, or repeats. It will have taken as long. */
  constructor(onChange: () => void, before?: DeviceScan) {
    this.#onChange = onChange;
    this.#totalSeconds = before ? before.#totalSeconds : usualSeconds;
  }

  /** Shows the last result or follows a running search. It starts one only if there has never been any. */
  async pickUp(): Promise<void> {
    const status = await this.#readStatus();
    if (this.#isStopped) return;
    if (status?.isOver) await this.#readResult();
    else if (status?.isUnused) await this.start();
    else this.#pollSoon(status ? 0 : 1);
  }

  async start(): Promise<void> {
    this.#isStarted = true;
    this.found = undefined;
    this.percent = 0;
    this.#onChange();
    const { status } = await engineManager.motionSensingBotScanning();
    if (status === "error") this.#end([]);
    else this.#pollSoon(0);
  }

  stop(): void {
    this.#isStopped = true;
    clearTimeout(this.#timer);
  }

  #pollSoon(failures: number): void {
    clearTimeout(this.#timer);
    if (!this.#isStopped) this.#timer = setTimeout(() => void this.#poll(failures), pollPause);
  }

  async #poll(failures: number): Promise<void> {
    const status = await this.#readStatus(failures > 0);
    if (this.#isStopped) return;
    // The first read was lost, or the router has restarted and forgotten its search.
    if (status?.isUnused && !this.#isStarted) return this.start();
    if (!status || status.isUnused)
      return failures + 1 < mostFailures ? this.#pollSoon(failures + 1) : this.#end(status && []);
    this.percent = Math.round((1 - status.seconds / this.#totalSeconds) * 100);
    this.takesTime ||= status.seconds > 0;
    this.#onChange();
    if (status.isOver) await this.#readResult();
    else this.#pollSoon(0);
  }

  /** Undefined if the read fails. `isQuiet`: the user has been told of the failure before. */
  async #readStatus(isQuiet = false) {
    const answer = await create(MotionSensingBotScanningStatus)
      .fetch({ isQuiet })
      .catch(() => undefined);
    if (!answer) return undefined;
    const { remainingScanTime, status = "" } = answer.output;
    const seconds = Number.parseInt(String(remainingScanTime), 10) || 0;
    this.#totalSeconds = Math.max(this.#totalSeconds, seconds);
    return {
      seconds,
      isUnused: seconds === 0 && status === "",
      isOver: seconds === 0 && ["Success", "Error"].includes(status),
    };
  }

  async #readResult(): Promise<void> {
    this.#end(await engineManager.fetchMotionSensingAvailableBots());
  }

  #end(found: string[] | undefined): void {
    this.found = found ?? [];
    this.isLost = !found;
    if (!this.#isStopped) this.#onChange();
  }
}
