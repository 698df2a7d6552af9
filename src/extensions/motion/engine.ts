import { globalEvent } from "../../runtime/globalEvent";
import { Model } from "../../runtime/mvc/model";
import { services } from "../services";
import type { MotionEngineConfig } from "./records";
import { GetEngineConfigModel } from "./serviceModels";

declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    /** Sensing was switched off, or the live view has paused itself. */
    motionStopRealtime: [];
  }
}

declare module "../../runtime/sandbox" {
  interface Sandbox {
    /** The network's engine, from its first retrieval until the app restarts */
    motionSensingEngineModel?: MotionEngine;
  }
}

export interface EngineAttributes {
  id: string;
  engineconfig: MotionEngineConfig;
  /** The client devices that sense motion */
  botIDs?: string[];
  /** The nodes that can sense motion; absent until it was read */
  compatibleDeviceIDs?: string[];

  // The state of the live view
  noDataDetected?: boolean;
  isOneDeviceOnly?: boolean;
  /** The display code of a stopped engine */
  errorCode?: string | undefined;
  /** Errors are held back while the engine restarts after a change of its devices. */
  skipError?: boolean;
  isPauseRealtime?: boolean;
}

/** The cloud engine that evaluates what one network senses. The tile and all motion screens share one record. */
export class MotionEngine extends Model<EngineAttributes> {
  get config(): MotionEngineConfig {
    return this.attributes.engineconfig;
  }

  /** Sensing is switched on and the engine runs: only then can its settings be changed. */
  get isSensing(): boolean {
    return this.config.running === true && this.config.run !== false;
  }

  /** Reads the service's configuration, without applying it. */
  readConfig(): Promise<MotionEngineConfig> {
    return new GetEngineConfigModel({ engineId: this.attributes.id }).fetch();
  }
}

export const heldEngine = (): MotionEngine | undefined => services().motionSensingEngineModel;

/**
 * Applies a whole or partial configuration; without `appliesRun` all of it but `run`. Reads and pushes arrive in any
 * order, so an older one is ignored.
 */
export function updateEngineConfigModel(
  engine: MotionEngine,
  incoming: MotionEngineConfig,
  appliesRun = true,
): void {
  const held = engine.config;
  const { run: _, ...withoutRun } = incoming;
  const config: MotionEngineConfig = appliesRun ? incoming : withoutRun;
  if (timeOf(config) < timeOf(held)) {
    console.log("MOTION: ignored an outdated engine configuration", config.updated);
    return;
  }
  if (held.run && config.run === false) globalEvent.emit("motionStopRealtime");
  engine.set("engineconfig", { ...held, ...config });
}

/** Not a number without a time stamp, so that every comparison is false. */
const timeOf = ({ updated }: MotionEngineConfig): number => new Date(updated ?? Number.NaN).getTime();
