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
  /** The events of the whole home, instead of those of single devices */
  isCombined: boolean;
}

const endOf = ({ start, duration }: MotionTimelineEvent): number => start.getTime() + duration * 1000;

/** Cuts the events to the range, and at each midnight within it. The piece that ends first comes first. */
export function piecesOf(
  events: NonNullable<MotionHistoryFeed["activityLevels"]>,
  { from, to, isCombined }: Wanted,
): MotionTimelineEvent[] {
  return events
    .flatMap(([id, instant, duration]) => {
      const time = Math.floor(new Date(instant).getTime() / 1000) * 1000;
      if ((id === "") !== isCombined || Number.isNaN(time)) return [];
      const end = Math.min(time + Math.max(duration, 1) * 1000, to + 1000);
      const pieces: MotionTimelineEvent[] = [];
      for (let start = Math.max(time, from); start < end; ) {
        const midnight = new Date(start).setHours(24, 0, 0, 0);
        const seconds = (Math.min(midnight, end) - start) / 1000;
        pieces.push({ start: new Date(start), duration: seconds, deviceId: id.toLowerCase() });
        start = midnight;
      }
      return pieces;
    })
    .sort((one, other) => endOf(one) - endOf(other));
}
