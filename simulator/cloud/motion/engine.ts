/*
 * Simulates one network's motion engine: it holds the settings and run state, and pushes its
 * configuration to its own channel when they change. Starts, writes and samples are timers on the
 * world's clock, so a caller sees their effect only later. A start completes only if both `run`
 * and the router's own switch are on when its delay ends. Samples are a separate chain of timers,
 * which a heartbeat begins and which ends by itself once nobody watches.
 */
import type {
  ConfigChange,
  MotionEngineConfig,
  MotionRealtimeSample,
  MotionSchedule,
  StopReason,
} from "../../../src/extensions/motion/records";
import type { Clock } from "../../clock";
import { featureState } from "../../featureState";
import { routerTime } from "../../router/clock";
import type { Router } from "../../router/router";
import { locationIdOf, motionDevicesOf } from "../../router/sensing";
import type { Cloud } from "../cloud";
import { alertsAt, minuteOfWeek } from "./alerts";
import { familyAt, type Movement } from "./movement";
import { pushServiceOf } from "./push";

/** Samples stop when no heartbeat has come for this long. */
const heartbeatLife = 15_000;

/** The motion service's engine for one network. */
export class Engine {
  readonly id: string;
  readonly configId: string;
  readonly settings = {
    overallSensitivity: 88,
    manualSchedule: { alert: false },
    schedules: [] as MotionSchedule[],
    notificationInterval: 300,
  };
  /**
   * The wanted state, while `running` is the state reached: after `setRun(true)` this is true at
   * once, `running` only when the start delay has passed.
   */
  run = true;
  running = false;
  /** Also true while the engine starts for the first time, or after it was switched on */
  online = false;
  reason: StopReason | undefined;
  /** Milliseconds until a write shows, until the engine runs, and until it runs again; infinite for never */
  readonly takes = { write: 500, start: 8000, restart: 12_000 };
  readonly movements: Movement[] = [];
  isFamilyHome = false;
  /** Until then every reading is abnormal. */
  abnormalUntil = 0;

  readonly #router: Router;
  readonly #clock: Clock;
  #updated: number;
  #watchedUntil = 0;
  #cancelStart: (() => void) | undefined;
  #cancelSample: (() => void) | undefined;

  constructor(router: Router) {
    this.id = `engine-${router.networkId}`;
    this.configId = `config-${router.networkId}`;
    this.#router = router;
    this.#clock = router.world.clock;
    this.#updated = this.#clock.now();
  }

  /**
   * `notification` and `until` are worked out at each read from the router's own clock, so they
   * are current even when nothing was announced since.
   */
  get config(): MotionEngineConfig {
    const { configId: id, settings, run, running, online, reason } = this;
    const now = minuteOfWeek(routerTime(this.#router.settings.clock, this.#router.now));
    return {
      id,
      run,
      running,
      online,
      reason: reason ? { code: reason } : null,
      ...settings,
      ...alertsAt(now, settings.schedules, settings.manualSchedule.alert),
      updated: new Date(this.#updated).toISOString(),
    };
  }

  /** A phone's heartbeat asks for samples. */
  get isWatched(): boolean {
    return this.#clock.now() < this.#watchedUntil;
  }

  /**
   * Merges the change when the delay ends, and only at the top level: a change with one schedule
   * replaces the whole list.
   */
  write(change: ConfigChange, delay = this.takes.write): void {
    this.#clock.after(delay, () => {
      Object.assign(this.settings, change);
      this.#announce();
    });
  }

  setRun(run: boolean): void {
    this.run = run;
    if (run) this.followRouter();
    else this.stop("disabled");
  }

  /** Starts or stops, as the router's switch says. */
  followRouter(): void {
    if (!this.#router.settings.motionSensing.isMotionSensingEnabled) this.stop("disabled");
    else if (this.run && !this.running) {
      // An engine that is still starting is not `running`, so a second call begins its delay
      // afresh; a running one is left alone.
      Object.assign(this, { online: true, reason: undefined });
      this.#announce();
      this.#startAfter(this.takes.start);
    }
  }

  stop(reason?: StopReason): void {
    // A start that is still pending would otherwise switch the stopped engine on again.
    this.#cancelStart?.();
    Object.assign(this, { running: false, online: false, reason });
    this.#announce();
  }

  restart(reason?: StopReason): void {
    // Stopping first shows the engine offline, with the reason, until the new start clears both.
    this.stop(reason);
    this.#startAfter(this.takes.restart);
  }

  heartbeat(run: boolean): void {
    this.#watchedUntil = run ? this.#clock.now() + heartbeatLife : 0;
    // `??=` keeps a single chain however many heartbeats come. #sendSample empties the field when
    // the chain ends, so that a later heartbeat can begin another.
    this.#cancelSample ??= this.#clock.after(300, () => this.#sendSample());
  }

  publish(event: "md-realtime" | "md-engineconfig", data: object): void {
    pushServiceOf(this.#router.world.cloud).publish(`private-${this.id}`, event, data);
  }

  #startAfter(delay: number): void {
    this.#cancelStart?.();
    this.#cancelStart = this.#clock.after(delay, () => {
      // Asked again here because either switch may have changed during the delay.
      if (!this.run || !this.#router.settings.motionSensing.isMotionSensingEnabled) return;
      Object.assign(this, { running: true, online: true, reason: undefined });
      this.#announce();
    });
  }

  #announce(): void {
    // The time grows with each announcement, even within one millisecond: a second one at 5000
    // gets 5001.
    this.#updated = Math.max(this.#updated + 1, this.#clock.now());
    this.publish("md-engineconfig", { engineconfig: this.config });
  }

  #sendSample(): void {
    // The next turn is booked before the checks below, so a stopped engine or an offline router
    // only skips samples, and they resume without a new heartbeat.
    this.#cancelSample = this.isWatched ? this.#clock.after(1000, () => this.#sendSample()) : undefined;
    if (!this.isWatched || !this.running || !this.#router.isOnline) return;
    this.publish("md-realtime", { data: { t: Math.floor(this.#clock.now() / 1000), ...this.#sample() } });
  }

  #sample(): MotionRealtimeSample {
    const now = this.#clock.now();
    const reading = (s: number) => (now < this.abnormalUntil ? { d: -1, s: 0 } : { d: Number(s > 0), s });
    const devices = motionDevicesOf(this.#router).filter(({ connections }) => connections.length > 0);
    // `index` counts connected devices only, so the family's walks are shared out among those.
    const l = devices.map(({ deviceID }, index) => {
      const strengths = this.movements
        .filter(
          (movement) => movement.deviceID === deviceID && now < movement.start + movement.seconds * 1000,
        )
        .map(({ strength }) => strength);
      const family = this.isFamilyHome ? familyAt(now, index, devices.length) : 0;
      return { d_id: locationIdOf(deviceID), ...reading(Math.max(family, ...strengths)) };
    });
    // The strongest device sets the overall reading: 55 and 80 give `s` 80 and `d` 1. Without
    // devices both are 0.
    const overall = reading(Math.max(0, ...l.map(({ s }) => s)));
    return this.#router.services.offers("/motionsensing/MotionSensing2") ? { ...overall, l } : overall;
  }
}

/** By network id */
export const enginesOf = featureState("motionEngines", (_cloud: Cloud): Record<string, Engine> => ({}));

export const engineOf = ({ world, networkId }: Router): Engine | undefined =>
  enginesOf(world.cloud)[networkId ?? ""];

/** A new engine switches the router's sensing on, and starts. */
export function createEngine(router: Router): Engine {
  const engine = new Engine(router);
  enginesOf(router.world.cloud)[router.networkId ?? ""] = engine;
  // Must come before followRouter, which stops the engine while this switch is off.
  router.settings.motionSensing = { isMotionSensingEnabled: true };
  engine.followRouter();
  return engine;
}
