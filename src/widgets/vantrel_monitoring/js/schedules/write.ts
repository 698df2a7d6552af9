import { type MotionEngine, updateEngineConfigModel } from "../../../../extensions/motion/engine";
import type { MotionSchedule } from "../../../../extensions/motion/records";
import { isEqual } from "../../../../runtime/paths";
import { setEngineConfig, trackEngineConfig } from "../../../../shared/sharedMotion/engineConfig";

/** Schedules have no ids, and another phone may have moved them or switched them. -1 if it is gone. */
export function indexOfSchedule(list: readonly MotionSchedule[], wanted: MotionSchedule | undefined): number {
  const exact = list.findIndex((schedule) => isEqual(schedule, wanted));
  return exact >= 0 ? exact : list.findIndex(({ timeInstant }) => isEqual(timeInstant, wanted?.timeInstant));
}

/** Applies `change` to the list that the service holds now. It returns undefined if it cannot be applied. */
export async function writeSchedules(
  engine: MotionEngine,
  change: (list: MotionSchedule[]) => MotionSchedule[] | undefined,
): Promise<"saved" | "failed" | "superseded"> {
  try {
    const before = await engine.readConfig();
    updateEngineConfigModel(engine, before);
    const previous = before.schedules ?? [];
    const schedules = change(previous);
    if (!schedules) return "failed";
    if (isEqual(schedules, previous)) return "saved";

    const data = { schedules, manualSchedule: { alert: false } };
    const after = await setEngineConfig(engine, data);
    if (!after) return "superseded";
    updateEngineConfigModel(engine, after);
    trackEngineConfig(data, { schedules: previous });
    return "saved";
  } catch {
    // The motion client has logged it.
    return "failed";
  }
}

export const replacedAt = (list: readonly MotionSchedule[], index: number, schedule: MotionSchedule) =>
  index < 0 ? undefined : list.map((old, position) => (position === index ? schedule : old));
