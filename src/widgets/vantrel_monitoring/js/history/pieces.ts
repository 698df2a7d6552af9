import type { MotionHistoryFeed } from "../../../../extensions/motion/records";

// Plain `Date` here and in the timeline: luxon is too slow for the thousands of events of a week.

/** The part of a motion that lies on one day */
export interface MotionTimelineEvent {
  start: Date;
  /** Seconds */
  duration: number;
  /** The location id in lower case; empty for the whole home */
  deviceId: string;
}

interface Wanted {
  /** The range's first and last second, in milliseconds */
  from: number;
  to: number;
  isWeek: boolean;
  /** The events of the whole home, instead of those of single devices */
  isCombined: boolean;
}

const endOf = ({ start, duration }: MotionTimelineEvent): number => start.getTime() + duration * 1000;

/** Cuts the events at midnight. The piece that ends first comes first. */
export function piecesOf(
  events: NonNullable<MotionHistoryFeed["activityLevels"]>,
  { from, to, isWeek, isCombined }: Wanted,
): MotionTimelineEvent[] {
  return events
    .flatMap(([id, instant, duration]) => {
      const time = Math.floor(new Date(instant).getTime() / 1000) * 1000;
      if ((id === "") !== isCombined || Number.isNaN(time)) return [];
      const whole = { start: new Date(time), duration, deviceId: id.toLowerCase() };
      const midnight = new Date(time);
      midnight.setHours(24, 0, 0, 0);
      const untilMidnight = (midnight.getTime() - time) / 1000 - 1;
      if (duration <= untilMidnight) return [whole];

      const before = { ...whole, duration: untilMidnight };
      const after = { ...whole, start: midnight, duration: duration - untilMidnight };
      if (time < from) return [after];
      return isWeek && endOf(whole) <= to ? [before, after] : [before];
    })
    .sort((one, other) => endOf(one) - endOf(other));
}
