import { addableDevices } from "../../../../extensions/motion/devices";
import { engineManager } from "../../../../extensions/motion/engineManager";

const pollPause = 3000;
const usualSeconds = 120;
/** Polls that fail, or that come before the router says that it searches */
const mostFailures = 4;

/** A search was started or followed whose result has not been shown yet. Any other result may be weeks old. */
let isAwaited = false;

/** Follows the router's search for devices that can sense. The search itself goes on when this stops. */
export class DeviceScan {
  /** The ids that the router found, none after a failure; undefined while it searches */
  found: string[] | undefined;
  /** The search failed, or the router did not answer: then it may still run, or have found more. */
  hasFailed = false;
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

  /** Follows a running search, or shows the last result. It starts a search if there is nothing to show. */
  async pickUp(): Promise<void> {
    const scan = await this.#readStatus();
    if (this.#isStopped) return;
    if (scan?.status === "") await this.start();
    else if (!scan || scan.status === "Running") this.#pollSoon(scan ? 0 : 1);
    else await this.#readResult(scan.status);
  }

  async start(): Promise<void> {
    this.#isStarted = true;
    isAwaited = true;
    this.found = undefined;
    this.percent = 0;
    this.#onChange();
    const { status } = await engineManager.motionSensingBotScanning();
    if (status === "error") this.#end(undefined);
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
    const scan = await this.#readStatus(failures > 0);
    if (this.#isStopped) return;
    // The first read was lost, or the router has restarted and forgotten its search.
    if (scan?.status === "" && !this.#isStarted) return this.start();
    // Right after its start the status may still be that of the search before.
    const isLate = this.#isStarted && !this.takesTime && scan?.status !== "Running";
    if ((!scan?.status || isLate) && failures + 1 < mostFailures) return this.#pollSoon(failures + 1);
    if (!scan?.status) return this.#end(undefined);
    this.percent = Math.round((1 - scan.seconds / this.#totalSeconds) * 100);
    this.takesTime ||= scan.seconds > 0;
    this.#onChange();
    if (scan.status === "Running") this.#pollSoon(0);
    else await this.#readResult(scan.status);
  }

  /** Undefined if the read fails. `isQuiet`: the user has been told of the failure before. */
  async #readStatus(isQuiet = false) {
    const scan = await engineManager.readScanStatus(isQuiet).catch(() => undefined);
    this.#totalSeconds = Math.max(this.#totalSeconds, scan?.seconds ?? 0);
    isAwaited ||= scan?.status === "Running";
    return scan;
  }

  async #readResult(status: "Success" | "Error"): Promise<void> {
    const found = await engineManager.fetchMotionSensingAvailableBots();
    if (this.#isStopped) return;
    const isEmpty = found && addableDevices(found).length === 0;
    if (isEmpty && !isAwaited) return this.start();
    this.#end(isEmpty && status === "Error" ? undefined : found);
  }

  #end(found: string[] | undefined): void {
    if (this.#isStopped) return;
    isAwaited = false;
    this.found = found ?? [];
    this.hasFailed = !found;
    this.#onChange();
  }
}
