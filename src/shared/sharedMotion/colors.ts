// Hexadecimal digits, without the "#"

const MotionChartColors = [
  "3eabd6",
  "ffaf18",
  "8f33ff",
  "00da94",
  "d642be",
  "3334e0",
  "7deb04",
  "fc5e30",
  "fedf08",
  "ff2f92",
  "42d4f4",
  "b0306a",
  "01b552",
  "01b552",
] as const;

/** History without a known device */
export const OverallHistoryColor = "4d497e";
/** The flat wave while nothing moves */
export const NoMotionChartColor = "cccccc";
/** A wave that stands for no particular device */
export const NoLocationChartColor = "33333375";

/** A device's colour follows from its place among the location ids, in the live view and in the history alike. */
export function getColorCodeByDeviceId(
  locationID: string | null | undefined,
  locationIDs: readonly (string | null)[],
): string {
  const position = locationIDs.findIndex((id) => id && id.toLowerCase() === locationID?.toLowerCase());
  return MotionChartColors[Math.max(position, 0) % MotionChartColors.length] as string;
}
