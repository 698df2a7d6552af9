import { deviceManager } from "../../corvex-lib/device-manager";
import { create } from "../../runtime/create";
import { Failure, failureOf } from "../../vrex-js/failure";
import {
  MotionSensingActiveBot,
  MotionSensingAvailableBots,
  MotionSensingBotScanning,
  MotionSensingBotScanningStatus,
  MotionSensingCapableSlaves,
} from "../models/motionModel";
import { services } from "../services";
import { isLocalizedSupport } from "./devices";
import { heldEngine, MotionEngine } from "./engine";
import { CreateEngineModel, EngineCollection } from "./serviceModels";

export const defaultSensitivity = 88;
const retryPause = 5000;
const retries = 6;

interface ScanState {
  /** What is left of it */
  seconds: number;
  status: "" | "Running" | "Success" | "Error";
}
type ScanStart = { status: "success" | "running" } | { status: "error"; error: Failure };

/** Finds the network's motion engine, and reads from the router which devices sense for it. */
class EngineManager {
  /** The sensitivity of the next engine that is created; 0 for the default */
  overallSensitivityValue = 0;
  /** Shared by overlapping callers, so that a network never gets two engines. */
  #creation: Promise<unknown> | undefined;

  get engine(): MotionEngine | undefined {
    return heldEngine();
  }

  /** Null if the network has none. Without a cloud sign-in it fails without a `status`. */
  async getExistingEngine(): Promise<MotionEngine | null> {
    if (this.engine) return this.engine;
    const [listed] = await new EngineCollection({ id: networkId() }).fetch();
    if (!listed) return null;
    // An overlapping retrieval may have made the record, and screens may listen to it already.
    const engine =
      heldEngine() ?? create(MotionEngine, { engineconfig: {}, ...listed, noDataDetected: false });
    services().motionSensingEngineModel = engine;
    await this.fetchMotionSensingActiveBots();
    return engine;
  }

  /**
   * Creates an engine if there is none. The service answers 404 until the router has registered, and may list a new
   * engine late: both are retried, until `signal` says that nobody waits any more.
   */
  async getOrCreateEngine(signal?: AbortSignal): Promise<MotionEngine> {
    let isCreated = false;
    for (let attempt = 0; ; attempt++) {
      const engine = await this.getExistingEngine().catch((error: unknown) => {
        if (failureOf(error).status !== 404 || attempt >= retries) throw error;
      });
      if (engine) return engine;
      if (engine === null && !isCreated) {
        await this.#createDefaultEngine();
        isCreated = true;
        attempt = -1;
      } else if (attempt >= retries) throw new Failure("refused", { status: 404 });
      else await pause(retryPause, signal);
    }
  }

  /** Reads the client devices that sense into `botIDs`. Undefined if the read fails; empty on older firmware. */
  async fetchMotionSensingActiveBots(): Promise<string[] | undefined> {
    if (!isLocalizedSupport()) return [];
    const output = await readList(create(MotionSensingActiveBot));
    const botIDs = output?.deviceIDs;
    if (botIDs) this.engine?.set({ botIDs });
    return output && (botIDs ?? []);
  }

  /** Reads the nodes that can sense into `compatibleDeviceIDs`. Undefined if the read fails. */
  async fetchMotionSensingCompatibleDevices(): Promise<string[] | undefined> {
    const children = (await readList(create(MotionSensingCapableSlaves)))?.deviceIDs;
    if (!children) return undefined;
    const parent = deviceManager.nodes.getMaster();
    const compatibleDeviceIDs = parent ? [...children, parent.deviceID] : children;
    this.engine?.set({ compatibleDeviceIDs });
    return compatibleDeviceIDs;
  }

  /** The devices that the last scan found. Undefined if the read fails; empty on older firmware. */
  async fetchMotionSensingAvailableBots(): Promise<string[] | undefined> {
    if (!isLocalizedSupport()) return [];
    const output = await readList(create(MotionSensingAvailableBots));
    return output && (output.deviceIDs ?? []);
  }

  /** How the router's device scan stands. The status is empty until there has been one. */
  async readScanStatus(isQuiet = false): Promise<ScanState> {
    const { output } = await create(MotionSensingBotScanningStatus).fetch({ isQuiet });
    // The time may be a text, and is missing until there has been a scan.
    const seconds = Number.parseInt(String(output.remainingScanTime), 10) || 0;
    const ending = (["", "Success", "Error"] as const).find((status) => status === (output.status ?? ""));
    return { seconds, status: seconds > 0 ? "Running" : (ending ?? "Running") };
  }

  /** Starts a device scan, unless one is running. */
  async motionSensingBotScanning(): Promise<ScanStart> {
    try {
      if ((await this.readScanStatus()).status === "Running") return { status: "running" };
      await create(MotionSensingBotScanning).save(null, { isQuiet: true });
      return { status: "success" };
    } catch (error) {
      return { status: "error", error: failureOf(error) };
    }
  }

  #createDefaultEngine(): Promise<unknown> {
    const overallSensitivity = this.overallSensitivityValue || defaultSensitivity;
    this.#creation ??= new CreateEngineModel({ id: networkId(), overallSensitivity })
      .save()
      .then(() => {
        this.overallSensitivityValue = 0;
      })
      .finally(() => {
        this.#creation = undefined;
      });
    return this.#creation;
  }
}

export const engineManager = new EngineManager();

function networkId(): string {
  const id = services().connectivity?.getCredentials().networkId;
  if (!id) throw new Failure("missing", { error: "Motion sensing needs a cloud sign-in" });
  return id;
}

const readList = (model: { fetch(): Promise<{ output: { deviceIDs?: string[] } }> }) =>
  model.fetch().then(
    ({ output }) => output,
    () => undefined,
  );

function pause(milliseconds: number, signal: AbortSignal | undefined): Promise<void> {
  return new Promise((resolve, reject) => {
    const giveUp = () => reject(new Failure("interrupted"));
    if (signal?.aborted) return giveUp();
    signal?.addEventListener("abort", giveUp, { once: true });
    setTimeout(resolve, milliseconds);
  });
}
