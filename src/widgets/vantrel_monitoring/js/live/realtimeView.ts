/*
 * Keeps the live view in step with one engine while it is started. Events from the engine, the
 * device list and the sample channel change flags on the engine record, and handlers listening to
 * that record switch the heartbeat and the timers in turn. This settles because those handlers
 * compare old and new state before they act. Streaming means that the engine should run and is not
 * paused; the heartbeat, the data timer and the pause timer all depend on it. A sample that passes
 * the checks becomes a reading, goes to the chart and causes a redraw.
 */
import { shownName } from "../../../../corvex-lib/device-manager";
import { deviceCollection } from "../../../../extensions/models/devicelist/deviceCollection";
import {
  isCompatibleDevice,
  isLocalizedSupport,
  locationIDFromUUID,
  motionDevices,
  motionLocationIDs,
} from "../../../../extensions/motion/devices";
import type { MotionEngine } from "../../../../extensions/motion/engine";
import { engineManager } from "../../../../extensions/motion/engineManager";
import type { MotionEngineConfig, MotionRealtimeSample } from "../../../../extensions/motion/records";
import { globalEvent } from "../../../../runtime/globalEvent";
import type { Sandbox } from "../../../../runtime/sandbox";
import { local } from "../../../../runtime/store";
import { DisplayErrorCodes, EngineStopReasons } from "../../../../shared/sharedMotion/codes";
import { getColorCodeByDeviceId } from "../../../../shared/sharedMotion/colors";
import { engineChannel } from "../engineChannel";
import { Heartbeat } from "./heartbeat";
import { LiveChart } from "./liveChart";
import { type LegendEntry, type Reading, readSample } from "./reading";
import { logSample, reportErrorToSplunk } from "./reports";
import { Timeout } from "./timeout";

/**
 * Samples do not prolong this time. It starts over only when streaming begins or an error goes
 * away.
 */
const REALTIME_TIMEOUT = 15 * 60_000;
/**
 * The longest silence between two valid samples, in milliseconds, once the engine is running.
 */
const REALTIME_DATA_LISTENER_TIMEOUT = 15_000;
/** What an engine gets to start in, before its samples are missed */
const startTime = 60_000;
/**
 * How long errors stay hidden after a restart, unless the engine is known to be stopped and gets
 * startTime.
 */
const SKIP_ERROR_TIMEOUT = 20_000;

/** Screens that restart sensing leave their name here, for the report of missing samples. */
const restartSourceKey = "motionSensingRestartedSource";

/**
 * The state of the live view, between `start` and `stop`: the heartbeat, the samples, and what is wrong. It keeps its
 * flags on the engine record, and `template.ts` draws it.
 */
export class RealtimeView {
  readonly engine: MotionEngine;
  readonly chart = new LiveChart();
  legend: readonly LegendEntry[] = [];
  /** What the latest sample showed; undefined while the first one is awaited */
  reading: Reading | undefined;

  readonly #sandbox: Sandbox;
  readonly #redraw: () => void;
  readonly #heartbeat: Heartbeat;
  readonly #pauseTimer = new Timeout(REALTIME_TIMEOUT, () => this.#handlePauseRealtime());
  readonly #dataTimer = new Timeout(REALTIME_DATA_LISTENER_TIMEOUT, () => this.#handleDataListenerTimeout());
  readonly #skipErrorTimer = new Timeout(SKIP_ERROR_TIMEOUT, () => this.engine.set({ skipError: false }));
  /**
   * Also the mark of being started: it is filled by start and emptied by stop.
   */
  #subscriptions: (() => void)[] = [];
  #isStreaming = false;
  /**
   * The error state last acted on, so that #handleErrors reacts to changes only.
   */
  #hadError = false;

  constructor(engine: MotionEngine, sandbox: Sandbox, redraw: () => void) {
    this.engine = engine;
    this.#sandbox = sandbox;
    this.#redraw = redraw;
    this.#heartbeat = new Heartbeat(engine, sandbox.connectivity.getCredentials().username ?? "");
  }

  get isRealtimeAvailable(): boolean {
    return this.engine.config.run === true && !this.engine.attributes.isPauseRealtime;
  }

  /** What to show in place of the waves: the most basic trouble first, and a display code for the others. */
  get error(): string | undefined {
    const { skipError, isOneDeviceOnly, errorCode, noDataDetected } = this.engine.attributes;
    // An engine that is switched off has no error here; the template shows its off notice instead.
    if (skipError || !this.engine.config.run) return undefined;
    if (isOneDeviceOnly) return "oneDevice";
    return errorCode ?? (noDataDetected ? DisplayErrorCodes.ErrorNoRealtimeData : undefined);
  }

  /** Does nothing while started. */
  start(): void {
    if (this.#subscriptions.length > 0) return;
    const { engine } = this;
    // Subscribed before the first calls below, so that flags set by those calls already reach the
    // handlers.
    this.#subscriptions = [
      engine.on("change:engineconfig", () => this.#followConfig()),
      engine.on("change:engineconfig.run", () => this.#tellHost()),
      engine.on("change:engineconfig.running", () => {
        this.#tellHost();
        // The allowance differs by state, so the timer is set anew: a minute while the engine is
        // stopped, 15 seconds once it runs.
        this.#startDataListenerTimer();
        // Once the engine runs, the hiding of errors ends without further delay; if it stops
        // again, a full minute is granted.
        if (engine.attributes.skipError) this.#skipErrorTimer.restart(engine.config.running ? 0 : startTime);
      }),
      engine.on("change:isPauseRealtime", () => this.#followAvailability()),
      engine.on("change:botIDs", () => this.#generateMotionDeviceList()),
      engine.on("change:compatibleDeviceIDs", () => this.#generateMotionDeviceList()),
      engine.on("change", () => this.#handleErrors()),
      deviceCollection.on("collectionSync", () => this.#followDeviceList()),
      engineChannel.on("sample", (sample) => this.#takeSample(sample)),
    ];
    // Must precede #followConfig, which may start the heartbeat. The first beat goes out at once
    // and would carry the time of an earlier visit, or 0.
    this.#heartbeat.renewTimestamp();
    this.#tellHost();
    this.#followConfig();
    this.#generateMotionDeviceList();
    this.#handleErrors();
  }

  stop(): void {
    // Handlers go first, so the flags changed below set nothing in motion. Emptying the list also
    // allows a new start.
    for (const unsubscribe of this.#subscriptions.splice(0)) unsubscribe();
    // Sends the closing beat if the view was streaming, and cancels the data and pause timers.
    this.#setRealtimeRunning(false);
    this.#skipErrorTimer.cancel();
    this.#hadError = false;
    // With the code cleared, the next start finds a stop that still holds as new, and shows and
    // reports it again.
    this.engine.set({ skipError: false, errorCode: undefined });
    this.#clearChart();
  }

  /** The engine restarts after a change of its devices: neither errors nor samples are shown meanwhile. */
  skipErrors(): void {
    this.#skipErrorTimer.restart(this.engine.config.running === false ? startTime : undefined);
    this.engine.set({ skipError: true });
    this.#clearChart();
  }

  /** Samples get their full time to come, counted from now. What was seen last holds while nobody watches. */
  #startDataListenerTimer(): void {
    if (this.#isStreaming) this.engine.set({ noDataDetected: false });
    const { errorCode, isOneDeviceOnly } = this.engine.attributes;
    const isStarting = this.engine.config.running === false;
    // In these two cases the missing samples are explained already.
    if (this.#isStreaming && !errorCode && !isOneDeviceOnly)
      this.#dataTimer.restart(isStarting ? startTime : undefined);
    else this.#dataTimer.cancel();
  }

  #followConfig(): void {
    const { engine } = this;
    if (!engine.config.run) {
      // A pause does not outlive switching off, so an engine turned on again streams right away.
      engine.set({ isPauseRealtime: false });
      this.#clearChart();
    }
    this.#followAvailability();

    const errorCode = stopCodeOf(engine.config);
    // Other changes of the config end here, so a report goes out only when the code changes.
    if (errorCode === engine.attributes.errorCode) return;
    engine.set({ errorCode });
    this.#startDataListenerTimer();
    if (errorCode) reportErrorToSplunk(errorCode, engine.config.reason?.code);
  }

  #followAvailability(): void {
    this.#setRealtimeRunning(this.isRealtimeAvailable);
  }

  #setRealtimeRunning(isStreaming: boolean): void {
    if (isStreaming === this.#isStreaming) return;
    // Set before the timers are touched, as both read it.
    this.#isStreaming = isStreaming;
    this.#heartbeat.setHeartbeatService(isStreaming);
    this.#startDataListenerTimer();
    this.#restartPauseTimer();
    // Resuming drops the old reading, which brings back the spinner until a new sample comes.
    // Pausing keeps the waves standing still behind the resume button.
    if (isStreaming) this.#clearChart();
    else this.chart.freeze();
  }

  /** A view that shows an error does not pause. */
  #restartPauseTimer(): void {
    if (this.#isStreaming && !this.error) this.#pauseTimer.restart();
    else this.#pauseTimer.cancel();
  }

  /**
   * Called on every change of the engine. Only a switch between error and no error gets past the
   * comparison.
   */
  #handleErrors(): void {
    const hasError = this.error !== undefined;
    if (hasError === this.#hadError) return;
    this.#hadError = hasError;
    this.#restartPauseTimer();
    if (!hasError) return;
    this.#clearChart();
    // Lifting the pause lets samples flow again, and a valid one clears noDataDetected, which is
    // how that error can end by itself.
    this.engine.set({ isPauseRealtime: false });
  }

  #takeSample(sample: MotionRealtimeSample): void {
    if (!this.#isStreaming) return;
    logSample(sample);
    // A negative `d` does not count as data, so a run of such samples still lets the data timer
    // expire.
    if (sample.d >= 0) {
      // Comes before the error check: it clears noDataDetected, so the sample that ends the
      // silence is also the first one drawn.
      this.#startDataListenerTimer();
      if (local.get(restartSourceKey) !== null) local.remove(restartSourceKey);
    }
    // skipError is asked for separately because `error` is undefined while errors are being
    // skipped.
    if (this.error || this.engine.attributes.skipError) return;
    this.reading = readSample(sample, this.legend);
    this.chart.show(this.reading.waves);
    this.#redraw();
  }

  #followDeviceList(): void {
    this.#generateMotionDeviceList();
    if (this.#isStreaming && this.legend.length > 0) void engineManager.fetchMotionSensingActiveBots();
  }

  #generateMotionDeviceList(): void {
    const locationIDs = motionLocationIDs();
    const devices = isLocalizedSupport() ? motionDevices().filter(isCompatibleDevice) : [];
    this.legend = devices.map(({ deviceID, deviceName }) => {
      const locationID = locationIDFromUUID(deviceID);
      return {
        deviceID,
        name: shownName(deviceName),
        locationID,
        color: getColorCodeByDeviceId(locationID, locationIDs),
      };
    });
    this.#redraw();

    // An empty list is no such case. It also arises without localized support, where the number of
    // devices is not judged.
    const isOneDeviceOnly = devices.length === 1;
    if (isOneDeviceOnly === Boolean(this.engine.attributes.isOneDeviceOnly)) return;
    this.engine.set({ isOneDeviceOnly });
    this.#startDataListenerTimer();
  }

  #handlePauseRealtime(): void {
    // The change handler ends streaming, which sends the last beat and freezes the chart.
    this.engine.set({ isPauseRealtime: true });
    globalEvent.emit("motionStopRealtime");
  }

  #handleDataListenerTimeout(): void {
    this.engine.set({ noDataDetected: true });
    // The source is read for the report and then removed, so that a later silence is not put down
    // to the same restart.
    reportErrorToSplunk(DisplayErrorCodes.ErrorNoRealtimeData, local.get(restartSourceKey) || "Unknown");
    local.remove(restartSourceKey);
  }

  #tellHost(): void {
    const { run, running } = this.engine.config;
    // Nothing is known of the engine yet, so the host is not told that it is off. If only one
    // value is missing, it counts as false.
    if (run === undefined && running === undefined) return;
    const data = { run: run ?? false, running: running ?? false };
    this.#sandbox.nativeCommunicationsManager.sendInfoToNative({ type: "vigilEngineStatus", data });
  }

  #clearChart(): void {
    this.reading = undefined;
    this.chart.clear();
    this.#redraw();
  }
}

/** The display code of an engine that has stopped although it should run. */
function stopCodeOf({ run, running, online, reason }: MotionEngineConfig) {
  // Only an explicit false counts for `running` and `online`. With run true, running false and
  // online undefined there is no code; with online false and the reason BotsAdded it is the
  // topology code.
  if (run === false || running !== false || online !== false) return undefined;
  const { TopologyChanged, BotsAdded, BotsRemoved } = EngineStopReasons;
  const isRearranged = [TopologyChanged, BotsAdded, BotsRemoved].some((code) => code === reason?.code);
  return isRearranged
    ? DisplayErrorCodes.ErrorNetworkTopologyChanged
    : DisplayErrorCodes.ErrorEngineStopedUnexpectedly;
}
