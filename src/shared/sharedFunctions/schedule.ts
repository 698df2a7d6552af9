import type { ScheduleBlock, SchedulerEvent } from "../../corvex-lib/corvex-util/schedule";
import { local } from "../../runtime/store";
import { t, text } from "../../runtime/text/translate";

export const weekDayStrings = [
  ...[text("Sun"), text("Mon"), text("Tues"), text("Wed")],
  ...[text("Thurs"), text("Fri"), text("Sat")],
];

/** Half hours of a day are counted from midnight: 15 is 7:30. */
export const convertHourToHourWithMinutes = (hour: number, isHalfPast: boolean | number): number =>
  hour * 2 + (Number(isHalfPast) > 0 ? 1 : 0);
export const convertHourWithMinutesToHours = (halfHour: number): number => Math.floor(halfHour / 2);

export const getDayTimeStrings24Hour = (halfHour: number): string | undefined =>
  halfHour >= 0 && halfHour < 48
    ? `${convertHourWithMinutesToHours(halfHour)}:${halfHour % 2 ? "30" : "00"}`
    : undefined;

const is24Hour = () => local.get("is24Hour") === "true";

function timeOf({ hour, minutes, hourText }: ScheduleBlock): string {
  const halfHour = convertHourToHourWithMinutes(hour, minutes);
  return (is24Hour() && getDayTimeStrings24Hour(halfHour)) || hourText;
}

/** When a blocked stretch begins or ends; the day is empty when the time alone is clear. */
export const getBlockString = (block: ScheduleBlock): { day: string; time: string } => ({
  day: block.dayOfWeekShown ? t(weekDayStrings[block.day] ?? "") : "",
  time: timeOf(block),
});

/**
 * What a tile says of the Wi-Fi's schedule: the stretch that begins today, if any. While the Wi-Fi is off it is the
 * moment at which that ends, for the tile's own sentence.
 */
export function getTodayScheduleText(event: SchedulerEvent): string | { day: string; time: string } {
  const { isCurrentlyBlocked, currentDay, startBlock, endBlock } = event;
  const end = endBlock ? getBlockString(endBlock) : { day: "", time: "" };
  if (isCurrentlyBlocked) return end;
  if (!startBlock || startBlock.day !== currentDay || startBlock.hourOffset >= 24) return "";
  const start = getBlockString(startBlock);
  const values = { startDay: start.day, startTime: start.time, endDay: end.day, endTime: end.time };
  if (start.day && end.day) return t("Off {startDay} {startTime} - {endDay} {endTime}", values);
  if (start.day) return t("Off {startDay} {startTime} - {endTime}", values);
  if (end.day) return t("Off {startTime} - {endDay} {endTime}", values);
  return t("Off {startTime} - {endTime}", values);
}
