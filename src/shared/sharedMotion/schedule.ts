import type { MotionSchedule } from "../../extensions/motion/records";

// Alert schedules count minutes from Sunday 00:00 on the router's clock.

export const TotalMinutesOfDay = 1440;
export const TotalMinutesOfWeek = 7 * TotalMinutesOfDay;
export const ScheduleTimeStep = 15;

/** A schedule as the user edits it */
export interface ScheduleModel {
  /** The weekdays on which it starts; 0 is Sunday. */
  date: number[];
  startTime: number;
  /** Counted from the start day's midnight, so 1440 and more lie on the next day. */
  endTime: number;
  endNextDay: boolean;
  active: boolean;
}

interface Period {
  start: number;
  end: number;
}

const dayOf = (minute: number) => Math.floor(minute / TotalMinutesOfDay);

const periodsOf = (timeInstant: readonly number[]): Period[] =>
  timeInstant.flatMap((start, index) => {
    const end = timeInstant[index + 1];
    return index % 2 === 0 && end !== undefined ? [{ start, end }] : [];
  });

/** A period that passes the end of the week is cut there, and its remainder comes first. */
export function getScheduleTimeInstant({
  date,
  startTime,
  endTime,
}: Pick<ScheduleModel, "date" | "startTime" | "endTime">): number[] {
  const timeInstant: number[] = [];
  for (const day of date) {
    const end = day * TotalMinutesOfDay + endTime;
    if (end > TotalMinutesOfWeek) timeInstant.unshift(0, end - TotalMinutesOfWeek);
    timeInstant.push(day * TotalMinutesOfDay + startTime, Math.min(end, TotalMinutesOfWeek));
  }
  return timeInstant;
}

export function getScheduleDateTimeFormat({ timeInstant, active }: MotionSchedule): ScheduleModel {
  const periods = joinedAtWeekEnd(periodsOf(timeInstant));
  const { start = 0, end = 0 } = periods[0] ?? {};
  const endNextDay = dayOf(end) > dayOf(start);
  return {
    date: periods.map((period) => dayOf(period.start)),
    startTime: start % TotalMinutesOfDay,
    endTime: (end % TotalMinutesOfDay) + (endNextDay ? TotalMinutesOfDay : 0),
    endNextDay,
    active,
  };
}

function joinedAtWeekEnd([first, ...rest]: Period[]): Period[] {
  if (!first) return [];
  const last = rest.at(-1);
  const isCut = first.start === 0 && first.end < TotalMinutesOfDay && last?.end === TotalMinutesOfWeek;
  return isCut ? [...rest.slice(0, -1), { start: last.start, end: last.end + first.end }] : [first, ...rest];
}

/** Negative if `one` comes sooner after now. A time that is not later than now is next week's. */
function compareScheduleTime(one: number, other: number, now: number): number {
  const upcoming = (time: number) => (time <= now ? time + TotalMinutesOfWeek : time);
  return upcoming(one) - upcoming(other);
}

/** The period that holds the minute `now`, and the one that starts next. */
function getScheduleInfo({ timeInstant }: MotionSchedule, now: number) {
  const periods = periodsOf(timeInstant);
  let current: Period | undefined;
  let next = periods[0];
  for (const period of periods) {
    if (period.start <= now && now <= period.end) current = period;
    else if (next && compareScheduleTime(period.start, next.start, now) < 0) next = period;
  }
  return { current, next };
}

/** Of the active schedules: the running one that lasts longest, and the one that starts next. Null without any. */
export function getScheduleStatus(schedules: readonly MotionSchedule[], now: number) {
  const active = schedules.filter(({ active }) => active);
  const best = (kind: "current" | "next", order: (one: Period, other: Period) => number) => {
    const [first] = active
      .flatMap((schedule) => {
        const period = getScheduleInfo(schedule, now)[kind];
        return period ? [{ schedule, period }] : [];
      })
      .sort((one, other) => order(one.period, other.period));
    return first ? getScheduleDateTimeFormat(first.schedule) : null;
  };
  const currentSchedule = best("current", (one, other) => other.end - one.end || other.start - one.start);
  const nextSchedule = best(
    "next",
    (one, other) => compareScheduleTime(one.start, other.start, now) || other.end - one.end,
  );
  return currentSchedule || nextSchedule ? { currentSchedule, nextSchedule } : null;
}
