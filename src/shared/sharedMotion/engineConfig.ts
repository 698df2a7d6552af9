import {
  MotionSensingActiveBot,
  MotionSensingAddBots,
  MotionSensingRemoveBots,
  MotionSensingSettingsModel,
} from "../../extensions/models/motionModel";
import { isUnanswered } from "../../extensions/models/requests";
import { type MotionEngine, updateEngineConfigModel } from "../../extensions/motion/engine";
import { defaultSensitivity } from "../../extensions/motion/engineManager";
import type { ConfigChange, MotionEngineConfig } from "../../extensions/motion/records";
import { EngineRunModel, SetEngineConfigModel } from "../../extensions/motion/serviceModels";
import { checkedWrite } from "../../extensions/saving/checkedWrite";
import { services } from "../../extensions/services";
import { create } from "../../runtime/create";
import { isEqual } from "../../runtime/paths";
import { sleep } from "../../runtime/sleep";
import { Failure } from "../../vrex-js/failure";

const readBackPauses = [1000, 3000, 6000];
const startPauses = [10_000, 5000, 5000];

/** The number of the newest write of each key */
const motionConfigQueue = new Map<string | undefined, number>();
let writes = 0;

/** The field that confirms a write. A write of several fields has none. */
function keyOf(data: ConfigChange): keyof MotionEngineConfig | undefined {
  const [key, ...others] = Object.keys(data) as (keyof ConfigChange)[];
  if (others.length > 0) return undefined;
  return key === "manualSchedule" ? "notification" : key;
}

/** Whether a configuration shows what was written. */
export function checkEngineConfig(data: ConfigChange, config: MotionEngineConfig): boolean {
  const key = keyOf(data);
  const written: MotionEngineConfig = { ...data, notification: data.manualSchedule?.alert };
  return key === undefined || isEqual(config[key], written[key]);
}

/**
 * Writes, then reads back until the service shows the change, three times at most. Resolves with the last read, which
 * the caller applies, or with null once a newer write of the same key has taken over.
 */
export async function setEngineConfig(
  engine: MotionEngine,
  data: ConfigChange,
): Promise<MotionEngineConfig | null> {
  const key = keyOf(data);
  const number = ++writes;
  motionConfigQueue.set(key, number);
  const isSuperseded = () => motionConfigQueue.get(key) !== number;

  const isAnswered = await new SetEngineConfigModel({ ...data, id: configIdOf(engine) }).save().then(
    () => true,
    (failure: unknown) => (isUnanswered(failure) ? false : Promise.reject(failure)),
  );
  // A write of several fields is one of the schedules. It has to show, because the next one starts from what is read.
  const proof = key ? data : { schedules: data.schedules ?? [] };
  let config = null;
  for (const pause of readBackPauses) {
    await sleep(pause);
    if (isSuperseded()) return null;
    config = await engine.readConfig();
    if (isSuperseded()) return null;
    if (checkEngineConfig(proof, config)) return config;
  }
  if (!isAnswered) throw new Failure("refused", { error: "The write has not arrived" });
  return config;
}

export function trackEngineConfig(newSettings: object, previousSettings: object = {}): void {
  services().mintReport?.logEvent("FR: Settings Change", {
    settingsParent: "Motion",
    newSettings,
    previousSettings,
  });
}

/** Switches sensing on the router, then on the engine. */
export async function setVantrelVigilService(engine: MotionEngine, enable: boolean): Promise<void> {
  await switchRouter(enable);
  try {
    await checkedWrite({
      save: () => new EngineRunModel({ id: configIdOf(engine), run: enable }).save(),
      readBack: async () => (await engine.readConfig()).run === enable,
    });
  } catch (failure) {
    // Else the engine would be on, and never hear of any motion.
    if (!enable) await switchRouter(true).catch(() => {});
    throw failure;
  }
  updateEngineConfigModel(engine, { run: enable });
}

function switchRouter(isMotionSensingEnabled: boolean): Promise<void> {
  const model = create(MotionSensingSettingsModel);
  return checkedWrite({
    save: () => model.save({ isMotionSensingEnabled }),
    readBack: async () => {
      await model.reread();
      return model.get("isMotionSensingEnabled") === isMotionSensingEnabled;
    },
  });
}

/** Has these client devices sense motion, or no longer. */
export function setMotionDevices(deviceIDs: string[], doSense: boolean): Promise<void> {
  return checkedWrite({
    save: () =>
      (doSense ? create(MotionSensingAddBots) : create(MotionSensingRemoveBots)).save({ deviceIDs }),
    readBack: async () => {
      const active = create(MotionSensingActiveBot);
      await active.reread();
      return deviceIDs.every((id) => (active.get("deviceIDs") ?? []).includes(id) === doSense);
    },
  });
}

/** Waits up to 20 seconds for the engine to run, and resolves with the last configuration read. */
export async function checkOriginServiceRunning(engine: MotionEngine): Promise<MotionEngineConfig> {
  let config: MotionEngineConfig = {};
  for (const pause of startPauses) {
    await sleep(pause);
    config = await engine.readConfig();
    if (config.running) break;
  }
  return config;
}

/** The engine's sensitivity in steps of 8: the four levels are 1, 4, 9 and 11. */
export const sensitivityOf = ({ overallSensitivity }: MotionEngineConfig): number =>
  Math.round((overallSensitivity || defaultSensitivity) / 8);

function configIdOf({ config }: MotionEngine): string {
  if (!config.id) throw new Failure("missing", { error: "No engine found in Vigil" });
  return config.id;
}
