import type { MotionTimelineEvent } from "./pieces";

// The timeline's measures, in pixels

export const plotTop = 12;
export const plotHeight = 176;
export const surfaceHeight = 230;
/** Beside the week's plot, under the names of the days */
export const weekMargin = 50;

const shortestBar = 4 * 60;
/** How near the marker a bar must be to count as pointed at */
const reach = 20;
const hour = 3_600_000;

export interface Band {
  y: number;
  height: number;
}

export const combinedBand: Band = { y: 32, height: plotHeight - 64 };

/** Sunday is 0. */
export const weekdayBand = (weekday: number): Band => ({ y: 8 + 24 * weekday, height: 17 });

export function deviceBand(index: number, count: number): Band {
  if (count === 1) return combinedBand;
  const height = Math.floor(plotHeight / count);
  return { y: Math.round((plotHeight - height * count) / 2) + index * height, height };
}

/** The hours of today, over about two widths of the viewport. Every day is drawn on it by its time of day. */
export class TimeAxis {
  readonly width: number;
  /** 23 or 25 on a day when the clocks change */
  readonly hours: Date[];
  readonly #midnight: number;

  constructor(viewportWidth: number, today = new Date()) {
    this.width = viewportWidth > 20 ? Math.round(2 * viewportWidth - 40) : 720;
    this.#midnight = new Date(today).setHours(0, 0, 0, 0);
    const length = Math.round((new Date(today).setHours(24, 0, 0, 0) - this.#midnight) / hour);
    this.hours = Array.from({ length }, (_, index) => new Date(this.#midnight + index * hour));
  }

  get hourWidth(): number {
    return this.width / this.hours.length;
  }

  /** Half a viewport on either side of a day, so that each of its times can be scrolled under the marker */
  get buffer(): number {
    return this.width / 4 + 10;
  }

  x(time: Date): number {
    const today = new Date(this.#midnight).setHours(time.getHours(), time.getMinutes(), time.getSeconds());
    return ((today - this.#midnight) / hour) * this.hourWidth;
  }

  calculateDataWidth(duration: number): number {
    return (Math.max(duration, shortestBar) / 3600) * this.hourWidth;
  }

  /** Where a week is to be scrolled to, so that it does not look empty; undefined if some of its motion is in sight. */
  weekOffset(position: number, pieces: readonly MotionTimelineEvent[]): number | undefined {
    const viewport = 2 * this.buffer;
    const left = Math.min(position, this.width + 2 * weekMargin - viewport);
    const right = left + viewport - weekMargin;
    const isInSight = ({ start, duration }: MotionTimelineEvent) => {
      const x = this.x(start);
      return x < right && x + this.calculateDataWidth(duration) > left;
    };
    if (pieces.some(isInSight)) return undefined;
    return Math.max(0, Math.min(...pieces.map(({ start }) => this.x(start))) - this.hourWidth);
  }

  /** The index of the piece nearest to a position, or -1 if none is near. */
  pieceAt(position: number, pieces: readonly MotionTimelineEvent[]): number {
    const distances = pieces.map(({ start, duration }) => {
      const left = this.x(start);
      return Math.max(0, left - position, position - left - this.calculateDataWidth(duration));
    });
    const least = Math.min(...distances);
    return least < reach ? distances.indexOf(least) : -1;
  }
}
