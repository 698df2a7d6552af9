import { refuseSave } from "../../../../extensions/models/requests";
import { type MotionEngine, updateEngineConfigModel } from "../../../../extensions/motion/engine";
import type { MotionSchedule } from "../../../../extensions/motion/records";
import { isEqual } from "../../../../runtime/paths";
import { setEngineConfig, trackEngineConfig } from "../../../../shared/sharedMotion/engineConfig";
import { Failure } from "../../../../vrex-js/failure";

/** Schedules have no ids, and another phone may have moved them or switched them. -1 if it is gone. */
export function indexOfSchedule(list: readonly MotionSchedule[], wanted: MotionSchedule | undefined): number {
  const exact = list.findIndex((schedule) => isEqual(schedule, wanted));
  return exact >= 0 ? exact : list.findIndex(({ timeInstant }) => isEqual(timeInstant, wanted?.timeInstant));
}

/**
 * Applies `change` to the list that the service holds now; it returns undefined if it cannot be applied. False if a
 * newer write has taken over.
 */
export async function writeSchedules(
  engine: MotionEngine,
  change: (list: MotionSchedule[]) => MotionSchedule[] | undefined,
): Promise<boolean> {
  const before = await engine.readConfig().catch(refuseSave);
  updateEngineConfigModel(engine, before);
  const previous = before.schedules ?? [];
  const schedules = change(previous);
  if (!schedules) throw new Failure("missing", { error: "The schedule is gone" });
  if (isEqual(schedules, previous)) return true;
  const data = { schedules, manualSchedule: { alert: false } };
  const after = await setEngineConfig(engine, data);
  if (!after) return false;
  updateEngineConfigModel(engine, after);
  trackEngineConfig(data, { schedules: previous });
  return true;
}

export const replacedAt = (list: readonly MotionSchedule[], index: number, schedule: MotionSchedule) =>
  index < 0 ? undefined : list.map((old, position) => (position === index ? schedule : old));
