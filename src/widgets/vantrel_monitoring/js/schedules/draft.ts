import type { MotionSchedule } from "../../../../extensions/motion/records";
import type { ScreenPath } from "../../../../runtime/screenPaths";
import { getScheduleDateTimeFormat, type ScheduleModel } from "../../../../shared/sharedMotion/schedule";

/** The schedule in the editor. It outlives the screens that cover the editor, such as the time zones. */
export interface ScheduleDraft {
  /** Undefined for a new schedule */
  readonly stored: MotionSchedule | undefined;
  readonly backButtonPath: ScreenPath;
  form: ScheduleModel;
  /** A failed save may have arrived. This is what each one sent, and how many equal schedules the list had before. */
  readonly sent: { schedule: MotionSchedule; countBefore: number }[];
  /** The same for a deletion: the list that it left */
  remaining?: MotionSchedule[];
}

let current: ScheduleDraft | undefined;

export function startDraft(backButtonPath?: ScreenPath | "", stored?: MotionSchedule): ScheduleDraft {
  const form = stored
    ? getScheduleDateTimeFormat(stored)
    : { date: [1, 2, 3, 4, 5], startTime: 480, endTime: 1080, endNextDay: false, active: true };
  current = { stored, form, sent: [], backButtonPath: backButtonPath || "vantrel_monitoring/scheduleList" };
  return current;
}

export const currentDraft = (): ScheduleDraft => current ?? startDraft();

export function endDraft(): void {
  current = undefined;
}
