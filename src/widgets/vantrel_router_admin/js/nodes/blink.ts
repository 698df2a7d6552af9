import { vrex } from "../../../../corvex-lib/corvex-vrex";
import { local } from "../../../../runtime/store";
import { failureOf } from "../../../../vrex-js/failure";

/** Outlives the app's run, so that a light left blinking is stopped at the next visit. */
const marker = "blinkDeviceId";
const duration = 24_000;

/** Makes one node's light blink for a while, so that it can be found in the home. */
export class Blink {
  state: "off" | "starting" | "on" = "off";
  readonly #onChange: () => void;
  #timer: ReturnType<typeof setTimeout> | undefined;
  /** A stop was asked for before the start was answered. */
  #isStopDue = false;

  constructor(onChange: () => void) {
    this.#onChange = onChange;
  }

  async toggle(deviceID: string): Promise<void> {
    if (this.state === "starting") return;
    if (local.get(marker) !== null) return this.stop();
    this.#isStopDue = false;
    this.#show("starting");
    try {
      await vrex.send("/nodes/setup/StartBlinkingNodeLed", { deviceID });
    } catch (error) {
      // The request may have arrived although its answer did not.
      if (failureOf(error).kind === "lost") vrex.send("/nodes/setup/StopBlinkingNodeLed").catch(() => {});
      return this.#show("off");
    }
    local.set(marker, deviceID);
    this.#timer = setTimeout(() => this.stop(), this.#isStopDue ? 0 : duration);
    this.#show("on");
  }

  /** After a failure the marker stays, and the next stop tries again. */
  async stop(): Promise<void> {
    this.#isStopDue = true;
    if (local.get(marker) === null) return;
    const isStopped = await vrex.send("/nodes/setup/StopBlinkingNodeLed").then(Boolean, () => false);
    if (!isStopped) return;
    local.remove(marker);
    clearTimeout(this.#timer);
    this.#show("off");
  }

  #show(state: Blink["state"]): void {
    this.state = state;
    this.#onChange();
  }
}
