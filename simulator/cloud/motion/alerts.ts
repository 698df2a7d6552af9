import type { MotionSchedule } from "../../../src/extensions/motion/records";

const week = 10_080;

/** The minute of the week, from Sunday 00:00, of a router's time text */
export function minuteOfWeek(routerTime: string): number {
  const wallClock = new Date(`${routerTime.slice(0, 19)}Z`);
  return wallClock.getUTCDay() * 1440 + wallClock.getUTCHours() * 60 + wallClock.getUTCMinutes();
}

const isScheduled = (schedules: readonly MotionSchedule[], minute: number): boolean =>
  schedules.some(
    ({ active, timeInstant }) =>
      active &&
      timeInstant.some(
        (start, index) =>
          index % 2 === 0 && start <= minute % week && minute % week < (timeInstant[index + 1] ?? 0),
      ),
  );

/** Whether alerts are on at the minute `now`, and when that changes. The manual switch keeps them on. */
export function alertsAt(now: number, schedules: readonly MotionSchedule[], isManual: boolean) {
  const notification = isManual || isScheduled(schedules, now);
  const changes = schedules
    .flatMap(({ timeInstant }) => timeInstant.flatMap((minute) => [minute, minute + week]))
    .filter((minute) => minute > now && isScheduled(schedules, minute) !== notification);
  return { notification, until: isManual || changes.length === 0 ? -1 : Math.min(...changes) };
}
