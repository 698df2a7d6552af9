import type { MotionEngine } from "../../../../extensions/motion/engine";
import { HeartBeatModel } from "../../../../extensions/motion/serviceModels";

const HEARTBEAT_DURATION = 6000;

/** Tells the engine that somebody is watching. It sends samples only as long as the beats come. */
export class Heartbeat {
  readonly #engine: MotionEngine;
  readonly #userId: string;
  #timestamp = 0;
  #timer: ReturnType<typeof setInterval> | undefined;

  constructor(engine: MotionEngine, userId: string) {
    this.#engine = engine;
    this.#userId = userId;
  }

  /** All beats of one visit carry the time at which it began. */
  renewTimestamp(): void {
    this.#timestamp = Math.floor(Date.now() / 1000);
  }

  /** Starts the beats, or ends them with a last one. A repeated call does nothing. */
  setHeartbeatService(isOn: boolean): void {
    if (isOn === (this.#timer !== undefined)) return;
    clearInterval(this.#timer);
    this.#timer = isOn ? setInterval(() => this.#send(true), HEARTBEAT_DURATION) : undefined;
    this.#send(isOn);
  }

  #send(run: boolean): void {
    const beat = { id: this.#engine.attributes.id, userId: this.#userId, timestamp: this.#timestamp, run };
    // The client logs a failure, and the next beat follows anyway.
    new HeartBeatModel(beat).save().catch(() => {});
  }
}
