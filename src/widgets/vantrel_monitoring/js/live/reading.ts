import type { MotionRealtimeSample } from "../../../../extensions/motion/records";
import { NoLocationChartColor, NoMotionChartColor } from "../../../../shared/sharedMotion/colors";

const WAVE_LEVELS = [0, 19, 39, 59, 69, 79, 89, 100];
export const WAVE_HEIGHTS = [2, 12, 24, 36, 48, 60, 72, 84];
export const WAVE_SPEEDS = [0.04, 0.02, 0.04, 0.06, 0.08, 0.1, 0.12, 0.14];

/** From 0 to 7. An intensity outside 0 to 100 counts as none. */
export const chartLevelWithStatistic = (statistic: number | undefined): number =>
  Math.max(
    WAVE_LEVELS.findIndex((bound) => bound >= (statistic ?? 0)),
    0,
  );

/** A motion device that can sense now */
export interface LegendEntry {
  deviceID: string;
  name: string;
  locationID: string | null;
  color: string;
}

/** What one sample shows */
export interface Reading {
  isMotion: boolean;
  /** `id`: a device's, "no-motion" or "overall" */
  waves: { id: string; level: number; color: string }[];
  /** The ids of the legend entries that light up */
  lit: string[];
}

/** Two devices share a single link, so they cannot tell at which end something moves. */
export const isGeneralMotion = (legend: readonly LegendEntry[]): boolean => legend.length <= 2;

export function readSample({ d, s, l }: MotionRealtimeSample, legend: readonly LegendEntry[]): Reading {
  if (!l?.length) {
    const level = d > 0 ? chartLevelWithStatistic(s) : 0;
    return { isMotion: d > 0, waves: [{ id: "overall", level, color: NoLocationChartColor }], lit: [] };
  }
  const isGeneral = isGeneralMotion(legend);
  const moving = l.flatMap((location) => {
    const entry = legend.find(({ locationID }) => locationID?.toLowerCase() === location.d_id.toLowerCase());
    return entry && location.d > 0 ? [{ ...entry, level: chartLevelWithStatistic(location.s) }] : [];
  });
  const isMotion = d > 0 && moving.length > 0;
  return {
    isMotion,
    waves: isMotion
      ? moving.map(({ deviceID, level, color }) => ({
          id: deviceID,
          level,
          color: isGeneral ? NoLocationChartColor : color,
        }))
      : [{ id: "no-motion", level: 0, color: NoMotionChartColor }],
    lit: isGeneral ? [] : moving.map(({ deviceID }) => deviceID),
  };
}
